import { openServedPage, type ServedPage } from '@marlox/testing'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type * as Model from '../model/default-input.ts'
import type * as Storage from './draft-storage.ts'

declare const storage: typeof Storage
declare const model: typeof Model

let served: ServedPage

beforeAll(async () => {
  // A plain file of the page's origin: the calculator itself would write drafts of its own.
  served = await openServedPage('apps/thermal', { path: 'package.json', vite: { configFile: false } })
  await served.page.addScriptTag({
    type: 'module',
    content: `import * as storage from '/src/draft/draft-storage.ts'
      import * as model from '/src/model/default-input.ts'
      Object.assign(globalThis, { storage, model })`,
  })
  await served.page.waitForFunction(() => 'storage' in globalThis)
})
afterAll(() => served?.close())

test('an unreadable draft outlives the save that replaces it', async () => {
  const drafts = await served.page.evaluate(() => {
    localStorage.setItem('quenvar-thermal-draft-v1', '{"name":"Стена"')
    const found = storage.readDraft()
    const saved = storage.saveDraft(model.defaultEnvelopeInput())
    const next = storage.readDraft()
    return {
      found,
      saved,
      next: JSON.parse(next.draft!).name,
      kept: localStorage.getItem('quenvar-thermal-draft-v1.unreadable'),
    }
  })
  expect(drafts).toEqual({
    found: { draft: '{"name":"Стена"' },
    saved: true,
    next: 'Наружная стена',
    kept: '{"name":"Стена"',
  })
})

test('a full or forbidden storage is told, not thrown', async () => {
  const answers = await served.page.evaluate(() => {
    localStorage.setItem('filler', 'x'.repeat(5_220_000))
    const full = storage.saveDraft({
      ...model.defaultEnvelopeInput(),
      name: 'x'.repeat(30_000),
    })
    Object.defineProperty(window, 'localStorage', {
      get: () => {
        throw new DOMException('denied', 'SecurityError')
      },
    })
    return { full, forbidden: storage.readDraft() }
  })
  expect(answers).toEqual({
    full: false,
    forbidden: {
      draft: null,
      warning: 'Хранилище браузера недоступно. Расчёт можно открыть и сохранить ссылкой.',
    },
  })
})
