import type { BrowserContext, Page } from 'playwright-core'

declare global {
  var pageFaults: { diskFull: boolean; heldReply: string; release: () => void; heldCount: () => number }
}

function installFaults() {
  const held: (() => void)[] = []
  globalThis.pageFaults = {
    diskFull: false,
    heldReply: '',
    heldCount: () => held.length,
    release() {
      pageFaults.heldReply = ''
      for (const deliver of held.splice(0)) deliver()
    },
  }
  const { put } = IDBObjectStore.prototype
  IDBObjectStore.prototype.put = function (...record) {
    if (pageFaults.diskFull && this.name === 'state') throw new DOMException('', 'QuotaExceededError')
    return put.apply(this, record)
  }
  globalThis.Worker = class extends Worker {
    constructor(...settings: ConstructorParameters<typeof Worker>) {
      super(...settings)
      this.addEventListener('message', event => {
        if (event.data?.type !== pageFaults.heldReply) return
        event.stopImmediatePropagation()
        held.push(() => this.dispatchEvent(new MessageEvent('message', { data: event.data })))
      })
    }
  }
}

/** Lets a test make the database refuse writes, and choose when a reply of a real worker arrives. */
export function allowFaults(context: BrowserContext): Promise<unknown> {
  return context.addInitScript(installFaults)
}

/** The optimiser's clock runs ten times slower, so that a long search outlasts its test on any machine. */
export function prolongSearches(page: Page): Promise<unknown> {
  const slowClock = '{ const now = performance.now.bind(performance); performance.now = () => now() / 10 }'
  return page.context().route('**/cutting.worker-*', async route => {
    const response = await route.fetch()
    await route.fulfill({ response, body: slowClock + (await response.text()) })
  })
}

export function setDiskFull(page: Page, diskFull: boolean): Promise<unknown> {
  return page.evaluate(diskFull => (pageFaults.diskFull = diskFull), diskFull)
}

/** Holds the workers' replies of a type back. The returned function waits for one and lets them through. */
export async function holdReplies(page: Page, type: string): Promise<() => Promise<void>> {
  await page.evaluate(type => (pageFaults.heldReply = type), type)
  return async () => {
    await page.waitForFunction(() => pageFaults.heldCount() > 0)
    await page.evaluate(() => pageFaults.release())
  }
}
