import { BUILT_IN_BACKEND } from './built-in-backend.ts'
import type { SectionAnswer, SectionBackend, SectionInput, SelectionRequest } from './contract.ts'
import { loadModuleBackend } from './module/module-backend.ts'

type SectionEngine = (
  input: SectionInput,
  targetSurfaceC?: number,
  selection?: SelectionRequest,
) => Promise<SectionAnswer>

/** Answers by the compiled module. When that does not load, the built-in solver answers, silently and for good. */
export function createSectionEngine(
  loader: () => Promise<SectionBackend> = loadModuleBackend,
): SectionEngine {
  const loading = loader().catch(() => undefined)
  return async (input, targetSurfaceC, selection) => {
    const module = await loading
    const answer = answerBy(module ?? BUILT_IN_BACKEND, input, targetSurfaceC, selection)
    return { ...answer, backend: module ? 'module' : 'built-in' }
  }
}

/** A search that fails still brings the section as it stands, so that the user is not left without figures. */
function answerBy(
  backend: SectionBackend,
  input: SectionInput,
  targetSurfaceC?: number,
  selection?: SelectionRequest,
): Omit<SectionAnswer, 'backend'> {
  if (!selection && targetSurfaceC === undefined) return backend.calculate(input)
  const searched = selection ? backend.select(input, selection) : backend.fit(input, targetSurfaceC)
  return searched.issue === undefined ? searched : { ...backend.calculate(input), ...searched }
}
