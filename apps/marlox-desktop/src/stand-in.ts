// The entry of a release's `Marlox.exe` where Chromium stands in for the window system. That executable is made of
// this module and Node: built as `stand-in.cjs`.
import { runMain } from 'node:module'
import { dirname, join } from 'node:path'

// The host forks its services from this same executable; every other start is the host's own.
const service = process.send && process.argv.slice(2)
const host = [join(dirname(process.execPath), 'resources/app/main-chromium.js')]
process.argv.splice(1, Number.POSITIVE_INFINITY, ...(service ?? host))
runMain()
