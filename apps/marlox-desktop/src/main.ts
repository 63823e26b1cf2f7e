// The entry of an installed program, with this module's folder as the host's folder.
import { startHost } from './host/start-host.ts'
import { electronShell } from './shell/electron.ts'

// Not awaited: the window system gets ready only once this module has been loaded.
void startHost(electronShell(import.meta.dirname), import.meta.dirname)
