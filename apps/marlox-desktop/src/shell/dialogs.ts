import { spawn, spawnSync } from 'node:child_process'
import { homedir } from 'node:os'
import { basename, join } from 'node:path'
import type { Question } from './shell.ts'

/** What the window stand-in can't ask within a page. */
export interface Dialogs {
  /** The index of the chosen button. */
  ask(question: Question): Promise<number>
  error(title: string, text: string): Promise<void>
  /** Where to save a file of that name, or null for not at all. */
  savePlace(name: string): Promise<string | null>
}

/** Whether there is a desktop to show windows on. */
export function hasDisplay(): boolean {
  return process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
}

/** Under a locale that is unset or not installed, dialogs refuse Russian texts and downloads lose their Russian names. */
export function ensureUnicodeLocale(): void {
  if (process.platform === 'linux' && String(spawnSync('locale', ['charmap']).stdout).trim() !== 'UTF-8') {
    process.env.LC_ALL = 'C.UTF-8'
  }
}

/** Dialogs of the desktop, by the program `zenity`. Where it is missing every question counts as declined. */
export const desktopDialogs: Dialogs = {
  async ask({ type, message, detail, buttons: [accept, decline], cancel }) {
    const buttons = decline ? [`--cancel-label=${decline}`, '--default-cancel'] : []
    const text = `--text=${message}\n\n${detail}`
    const answer = await zenity(
      `--${type}`,
      '--title=Marlox',
      '--no-markup',
      text,
      `--ok-label=${accept}`,
      ...buttons,
    )
    return answer === null ? cancel : 0
  },

  async error(title, text) {
    // A box that is only as wide as a short text cuts off its title.
    await zenity('--error', `--title=${title}`, '--width=400', '--no-markup', `--text=${text}`)
  },

  savePlace(name) {
    const place = `--filename=${join(homedir(), basename(name))}`
    return zenity('--file-selection', '--save', '--confirm-overwrite', '--title=Marlox', place)
  },
}

/** Answers given beforehand, one after the other: a button's index, or a place to save to. */
export function scriptedDialogs(answers: (number | string)[]): Dialogs {
  return {
    async ask({ cancel }) {
      const answer = answers.shift()
      return typeof answer === 'number' ? answer : cancel
    },
    async error() {},
    async savePlace() {
      const answer = answers.shift()
      return typeof answer === 'string' ? answer : null
    },
  }
}

/** What the user entered, or null when the box was declined, closed or never shown. */
function zenity(...args: string[]): Promise<string | null> {
  return new Promise(resolve => {
    const box = spawn('zenity', args, { stdio: ['ignore', 'pipe', 'ignore'] })
    let text = ''
    box.stdout.setEncoding('utf8').on('data', piece => {
      text += piece
    })
    // An open box goes with the program.
    const close = () => box.kill()
    process.on('exit', close)
    box.on('error', () => resolve(null))
    box.on('close', code => {
      process.off('exit', close)
      resolve(code === 0 ? text.trimEnd() : null)
    })
  })
}
