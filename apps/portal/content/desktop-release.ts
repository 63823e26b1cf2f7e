import project from '../../../package.json' with { type: 'json' }

interface DesktopRelease {
  version: string
  /** Addresses of the files, published on the site beside the pages. */
  installer: string
  portable: string
  /** Sizes of the published files, to be set with every release. */
  installerSize: string
  portableSize: string
}

export const desktopRelease: DesktopRelease = {
  version: project.version,
  installer: `/downloads/Marlox-${project.version}-Setup.exe`,
  portable: `/downloads/Marlox-${project.version}-Portable.zip`,
  installerSize: '270 МБ',
  portableSize: '316 МБ',
}
