import project from '../../../package.json' with { type: 'json' }

/** The desktop program of this build. No build makes a file that visitors could download. */
export const desktopRelease = { version: project.version }
