import { useState } from 'react'
import { useEditor } from '../../editor-context.ts'
import { failureMessage } from '../failure-message.ts'
import { useStudio } from '../studio-context.ts'
import { saveToCloud } from './cloud-library.ts'

const SIGN_IN_PATH = '/sign-in?return_to=%2Fvent%2Fwork'

export function useCloudSave() {
  const { editor, screen, drafts, notify } = useStudio()
  const [running, setRunning] = useState(false)
  const [last, setLast] = useState<{ projectId: string; version: number }>()
  // The version of one project is no base for another that was opened since.
  const projectId = useEditor(state => state.project.id)
  const version = last?.projectId === projectId ? last.version : undefined

  async function save() {
    if (running) return
    setRunning(true)
    try {
      const { project } = editor.getState()
      const answer = await saveToCloud(project, version)
      if (answer === 'sign-in') {
        await drafts.saveLocalDraft({
          project: editor.getState().project,
          filed: !screen.getState().unfiledEdits,
        })
        location.assign(SIGN_IN_PATH)
      } else {
        setLast({ projectId, version: answer })
        // What was edited meanwhile is not in that version.
        if (editor.getState().project === project) screen.setState({ unfiledEdits: false })
        notify(`Облачная версия ${answer} сохранена`)
      }
    } catch (failure) {
      notify(failureMessage(failure, 'Облако недоступно'))
    } finally {
      setRunning(false)
    }
  }

  const idleText = version === undefined ? 'Сохранить в облако' : `Облако · версия ${version}`
  return { running, save, text: running ? 'Сохраняем в облако…' : idleText }
}
