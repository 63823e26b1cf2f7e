/*
 * Tests the choice between the compiled module and the built-in solver, and the shape of the
 * answers. The module is compiled once from source and its bytes are shared by the tests. Real
 * engines and backends run, with single parts replaced to force a failure: the loader's bytes or
 * an operation's status.
 */
import { describe, expect, test, vi } from 'vitest'
import { compileSectionModule } from '../compile-module.ts'
import { loadModuleBackend, moduleBackend } from './module/module-backend.ts'
import { instantiateSectionModule } from './module/section-module.ts'
import { SECTION_MESSAGES } from './section/messages.ts'
import { createSectionEngine } from './section-engine.ts'
import { FREE_SELECTION, PLAIN_FLOOR } from './testing/floors.ts'

const bytes = await compileSectionModule()
/**
 * A bare module header. It instantiates, so the refusal comes from the check of the exports and
 * not from the compiler.
 */
const EMPTY_MODULE = Uint8Array.of(0, 0x61, 0x73, 0x6d, 1, 0, 0, 0)

describe('the engine with its module', () => {
  const engine = createSectionEngine(() => loadModuleBackend(bytes))
  // writeSelectionInput sends the undefined load as 0, and the selection is then refused.
  const noLoad = { ...FREE_SELECTION, loadWm2: undefined }

  // A successful search stands alone, while a failed one is joined by a plain calculation. That is
  // why result appears beside issue, and why a good fit has the single field fit.
  test.each<[string, Parameters<typeof engine>, string[]]>([
    ['a plain request', [PLAIN_FLOOR], ['result']],
    ['a fit', [PLAIN_FLOOR, 31], ['fit']],
    ['a fit that fails', [PLAIN_FLOOR, Number.NaN], ['issue', 'result']],
    ['a selection, whatever the target', [PLAIN_FLOOR, 31, FREE_SELECTION], ['result', 'selected', 'stats']],
    ['a selection that fails', [PLAIN_FLOOR, undefined, noLoad], ['issue', 'result', 'stats']],
  ])('answers %s', async (_, request, fields) => {
    const { backend, ...answer } = await engine(...request)
    expect(backend).toBe('module')
    // Only the names of the fields are compared; sorting makes their order irrelevant.
    expect(Object.keys(answer).sort()).toEqual(fields)
  })

  test("gives the selection's issue when the section cannot be calculated either", async () => {
    // A screed of 10 mm makes the plain calculation fail as well. Both parts then carry an issue,
    // and the search's one wins because answerBy spreads it last.
    const { issue, result } = await engine({ ...PLAIN_FLOOR, screedMm: 10 }, undefined, noLoad)
    expect(issue).toMatch('требуемую мощность')
    expect(result).toBeUndefined()
  })
})

test('a module without its exports is given up for good, and the built-in solver answers', async () => {
  const loader = vi.fn(() => loadModuleBackend(EMPTY_MODULE))
  const engine = createSectionEngine(loader)
  const small = { ...PLAIN_FLOOR, spacingMm: 30, screedMm: 20, insulationMm: 4 }
  expect(await engine(small)).toEqual({ backend: 'built-in', result: expect.anything() })
  expect(await engine({ ...small, screedMm: 10 }, undefined, FREE_SELECTION)).toEqual({
    backend: 'built-in',
    issue: expect.stringContaining('Не найден вариант'),
  })
  // The loader runs when the engine is created. Both requests await that one promise, so a failed
  // load is not tried again.
  expect(loader).toHaveBeenCalledOnce()
})

test('the module asks the page for two functions and no more', () => {
  // Reads the import list without instantiating, so an extra import shows up here by name.
  const imports = WebAssembly.Module.imports(new WebAssembly.Module(bytes))
  expect(imports.map(({ module, name }) => `${module}.${name}`).sort()).toEqual(['env.log10', 'env.pow'])
})

test('a status without a text is reported as a failure all the same', async () => {
  const module = await instantiateSectionModule(bytes)
  // The spread copies the real memory and block exports, so inputs are still written as usual and
  // only the two statuses are faked. No message table lists 42.
  const backend = moduleBackend({ ...module, section_calculate: () => 42, section_select: () => 42 })
  expect(backend.calculate(PLAIN_FLOOR)).toEqual({ issue: SECTION_MESSAGES[8] })
  // select wraps the fallback text through refusedSelection, which appends the closing sentence;
  // calculate gives the text bare.
  expect(backend.select(PLAIN_FLOOR, FREE_SELECTION).issue).toBe(
    `${SECTION_MESSAGES[8]} Подтверждённые параметры сохранены.`,
  )
})
