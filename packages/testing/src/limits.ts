// A test takes ten times as long on a busy machine as on a calm one, so a limit is only there to end one that hangs.

/** One action on a page, or one wait for a condition. */
export const STEP_LIMIT_MS = 60_000

/** A whole test. It is many steps, and a step that hangs should be the one to say so. */
export const TEST_LIMIT_MS = 300_000
