/** What the host asks of the window system. The host knows nothing else of it. */
export interface Shell {
  /** Whether the program runs from an installed release. */
  readonly packaged: boolean
  /** The running executable. */
  readonly executable: string

  setPaths(paths: ShellPaths): void
  engineSwitch(name: string, value?: string): void
  /** Makes `marlox:` a standard, secure, streaming scheme for fetches, without service workers. */
  registerScheme(): void
  /** Takes the lock of the one running instance; false when another holds it. */
  singleInstance(): Promise<boolean>
  onSecondInstance(f: () => void): void
  ready(): Promise<void>
  onWindowsClosed(f: () => void): void
  onBeforeQuit(f: () => void): void
  quit(): void
  exit(code: number): void
  /** Starts a program after this one has ended; without a target, this program as it was started. */
  relaunch(target?: { executable: string; args: string[] }): void

  removeMenu(): void
  readonly pages: PagesNetwork
  readonly online: OnlineNetwork
  openWindow(options: WindowOptions): Promise<ShellWindow>
  /** Answers the requests of pages on a channel; `sender` is the address that the calling frame shows. */
  answer(channel: string, f: (sender: string | null, value: unknown) => unknown): void
  /** The last word of a start that has failed. */
  errorBox(title: string, text: string): Promise<void>
  /** The index of the button that the user chose. */
  ask(question: Question): Promise<number>
  startService(module: string, args: string[], options: ServiceOptions): Service
}

export interface ShellPaths {
  userData: string
  sessionData: string
  logs: string
  crashDumps: string
}

/** The network of the window, its frames and their workers. */
interface PagesNetwork {
  refusePermissions(): void
  filter(allows: (url: string) => boolean): void
  /** Answers every request to the `marlox:` scheme. */
  handle(f: (request: Request) => Promise<Response>): void
}

/** A separate network, kept in memory only, for the requests of the host itself. */
export interface OnlineNetwork {
  filter(allows: (url: string, method: string) => boolean): void
  fetch(url: string, options: RequestInit): Promise<Response>
  closeAllConnections(): Promise<void>
}

export interface WindowOptions {
  title: string
  /** The program that an icon starts which the user pins while the window is open. */
  launcher: string
  width: number
  height: number
  minWidth: number
  minHeight: number
}

export interface ShellWindow {
  /** Loads a page. Gives false when the user leaves for another one before it is there, which is no failure. */
  load(url: string): Promise<boolean>
  /** Calls back once, when the first page can be shown without a flash. */
  onReadyToShow(f: () => void): void
  show(): void
  /** Brings the window back if it is minimised. */
  restore(): void
  focus(): void
  /** Opens the system's print dialog, backgrounds included. Fails unless the page was printed or the user declined. */
  print(): Promise<void>
  /** Hears that the process of the page has ended, which leaves the window empty. */
  onPageGone(f: (reason: string) => void): void
  /** Keeps a key, pressed together with Control, from the page. */
  onControlKey(keys: string[], f: () => void): void
  /** Hears of the addresses that pages want to open in a new window, which never opens. */
  onNewWindow(f: (url: string) => void): void
  /** Cancels the navigations of any frame that the rule refuses. */
  filterNavigation(allows: (url: string) => boolean): void
  /** Has the user choose the place of every download, under its own name at first. */
  askForDownloads(onEnd: (end: DownloadEnd, place: string) => void): void
  /** The top-level document and every frame in it, at any depth. */
  frames(): ShellFrame[]
}

/** The user cancels a download, or something interrupts it. */
export type DownloadEnd = 'completed' | 'cancelled' | 'interrupted'

export interface ShellFrame {
  /** The awaited value of a script. */
  evaluate(script: string): Promise<unknown>
  send(channel: string, value: unknown): void
}

export interface Question {
  type: 'info' | 'question' | 'warning'
  message: string
  detail: string
  buttons: string[]
  /** The default button, which also answers when the box is closed otherwise. */
  cancel: number
}

interface ServiceOptions {
  name: string
  environment?: Record<string, string>
}

/** A process of the program's own that serves the host. */
export interface Service {
  onMessage(f: (message: unknown) => void): void
  /** Each piece of its standard output and standard error. */
  onOutput(f: (text: string) => void): void
  /** Its exit code, or the signal that ended it. */
  onExit(f: (code: number | string) => void): void
  kill(): void
}
