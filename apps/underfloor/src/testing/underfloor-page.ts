import { openToolPage, type ToolPage } from '@marlox/testing'
import type { SectionReply, SectionRequest } from '@marlox/underfloor-core'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach } from 'vitest'
import type { UnderfloorState } from '../state/underfloor-state.ts'

/** What has passed between the page and its section workers since it was loaded. */
interface WorkerTraffic {
  started: number
  ended: number
  requests: SectionRequest[]
  replies: SectionReply[]
  /** While set, requests are noted but not passed on, so the worker seems busy. */
  isHeld: boolean
}

declare global {
  var workerTraffic: WorkerTraffic
}

const STATE_KEY = 'marlox.underfloor-calculator.v1'

function watchSectionWorkers(): void {
  globalThis.workerTraffic = { started: 0, ended: 0, requests: [], replies: [], isHeld: false }
  globalThis.Worker = new Proxy(Worker, {
    construct(Real, [address, options]) {
      const worker = new Real(address, options)
      if (!String(address).includes('underfloor-section.worker')) return worker
      workerTraffic.started++
      worker.addEventListener('message', ({ data }) => workerTraffic.replies.push(data))
      return Object.assign(worker, {
        postMessage(request: SectionRequest) {
          workerTraffic.requests.push(request)
          if (!workerTraffic.isHeld) Real.prototype.postMessage.call(worker, request)
        },
        terminate() {
          workerTraffic.ended++
          Real.prototype.terminate.call(worker)
        },
      })
    },
  })
}

async function calculated(page: Page): Promise<void> {
  await page.locator('[data-build-up-layer=screed]').waitFor()
  await page.getByText('Рассчитывается температура поверхности…').waitFor({ state: 'detached' })
}

/** Opens the built page anew, with nothing stored, before every test of the file; gives the ways to use it. */
export function underfloorPage() {
  let tool: ToolPage
  beforeAll(async () => {
    tool = await openToolPage('apps/underfloor', calculated)
    await tool.page.addInitScript(watchSectionWorkers)
  })
  afterAll(() => tool?.close())
  beforeEach(async () => {
    await tool.open()
  })

  const field = (name: string) => tool.page.getByRole('textbox', { name, exact: true })
  const choice = (name: string) => tool.page.getByRole('combobox', { name, exact: true })
  const stored = (key: string) =>
    tool.page.evaluate(name => JSON.parse(localStorage.getItem(name) ?? 'null'), key)
  const reload = async () => {
    await tool.page.reload()
    await calculated(tool.page)
  }
  return {
    get tool() {
      return tool
    },
    get page() {
      return tool.page
    },
    field,
    choice,
    stored,
    reload,
    calculated: () => calculated(tool.page),
    state: (): Promise<UnderfloorState> => stored(STATE_KEY),
    traffic: () => tool.page.evaluate(() => workerTraffic),
    /** Every visible text of the drawing. */
    drawing: () => tool.page.locator('figure:has([data-build-up-layer]) text:visible').allTextContents(),
    /** The status line that holds a text. */
    status: (text: string) => tool.page.getByRole('status').filter({ hasText: text }),
    async enter(name: string, text: string) {
      await field(name).fill(text)
      await field(name).press('Enter')
    },
    async reloadWith(state: UnderfloorState) {
      await tool.page.evaluate(([key, text]) => localStorage.setItem(key, text), [
        STATE_KEY,
        JSON.stringify(state),
      ] as const)
      await reload()
    },
  }
}
