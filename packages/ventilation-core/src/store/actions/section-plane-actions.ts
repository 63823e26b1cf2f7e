import {
  clampSectionPlaneElevation,
  defaultSectionPlanes,
  nextSectionPlaneMode,
} from '../../document/section-planes.ts'
import type { StoreCore } from '../core.ts'
import type { SectionPlaneActions } from '../types.ts'

export function createSectionPlaneActions(core: StoreCore): SectionPlaneActions {
  const { get, set, commitViewEdit, commitWithoutHistory } = core
  return {
    setSectionPlaneSettings: sectionPlaneSettings => set({ sectionPlaneSettings }),

    ensureSectionPlanes() {
      const { project } = get()
      if (project.sectionPlanes) return
      commitWithoutHistory(draft => {
        draft.sectionPlanes = defaultSectionPlanes(project)
      })
    },

    cycleSectionPlane(kind) {
      const { project } = get()
      commitViewEdit(draft => {
        draft.sectionPlanes ??= defaultSectionPlanes(project)
        const plane = draft.sectionPlanes[kind]
        plane.mode = nextSectionPlaneMode(plane.mode)
      })
    },

    setSectionPlaneElevation: (kind, elevationM) =>
      commitViewEdit(({ sectionPlanes }) => {
        if (sectionPlanes)
          sectionPlanes[kind].elevationM = clampSectionPlaneElevation(sectionPlanes, kind, elevationM)
      }),
  }
}
