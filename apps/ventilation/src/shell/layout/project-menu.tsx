import { Menu, MenuItem, MenuSeparator } from '@marlox/ui'
import { DAMAGED_PROJECT_MESSAGE } from '@marlox/ventilation-core'
import { ChevronDown, CloudUpload, Download, FolderOpen, Wind } from 'lucide-react'
import { useRef, useState } from 'react'
import { failureMessage } from '../failure-message.ts'
import { readProjectFile, saveProjectFile } from '../storage/project-file.ts'
import { useCloudSave } from '../storage/use-cloud-save.ts'
import { useStudio } from '../studio-context.ts'
import { resumeCalculation } from '../wall-calculation/unfinished-calculation.ts'
import styles from './project-menu.module.css'
import { ReplaceProjectDialog } from './replace-project-dialog.tsx'

const EDITED_MEANWHILE = 'Проект изменён, пока читался файл. Откройте файл ещё раз'

export function ProjectMenu() {
  const studio = useStudio()
  const { editor, screen, commands, drafts, notify } = studio
  const filePicker = useRef<HTMLInputElement>(null)
  /** The project that would be lost with the draft. */
  const [replacedName, setReplacedName] = useState<string>()
  const cloud = useCloudSave()

  async function open() {
    const name = screen.getState().unfiledEdits
      ? editor.getState().project.name
      : await drafts.foreignUnfiledName()
    if (name === undefined) chooseFile()
    else setReplacedName(name)
  }

  function chooseFile() {
    setReplacedName(undefined)
    filePicker.current!.click()
  }

  async function openFile(picker: HTMLInputElement) {
    const file = picker.files?.[0]
    // It reports only another file than its last, but that one may have been changed since.
    picker.value = ''
    if (!file) return
    const { project } = editor.getState()
    try {
      const opened = await readProjectFile(file)
      // A large file takes its time, and nobody was asked about the edits made meanwhile.
      if (editor.getState().project !== project) return notify(EDITED_MEANWHILE)
      editor.getState().setProject(opened)
      screen.setState({ freshFromFile: true, unfiledEdits: false })
      commands.execute('frame', 'unseen')
      await drafts.storePictures(editor.getState().project.underlays).catch(() => {})
      notify('Проект открыт')
      // A page that ends over a file without edits comes back with the project before it.
      void resumeCalculation(studio)
    } catch {
      notify(DAMAGED_PROJECT_MESSAGE)
    }
  }

  async function saveFile() {
    const { project } = editor.getState()
    try {
      if (!(await saveProjectFile(project, drafts.pictures))) return notify('Файл проекта не сохранён')
      // What was edited meanwhile is not in that file.
      if (editor.getState().project === project) screen.setState({ unfiledEdits: false })
      notify('Файл проекта сохранён')
    } catch (failure) {
      notify(failureMessage(failure, 'Не удалось сохранить файл проекта'))
    }
  }

  return (
    <>
      <Menu
        aria-label="Меню проекта"
        className={styles.trigger}
        trigger={
          <>
            <Wind className={styles.mark} size={24} aria-hidden />
            <b>LUFTARO</b>
            <span className={styles.badge}>BETA</span>
            <ChevronDown size={14} aria-hidden />
          </>
        }
      >
        <MenuItem onSelect={open}>
          <FolderOpen size={16} aria-hidden />
          Открыть проект
        </MenuItem>
        <MenuItem onSelect={saveFile}>
          <Download size={16} aria-hidden />
          Сохранить файл проекта
        </MenuItem>
        <MenuSeparator />
        <MenuItem disabled={cloud.running} onSelect={cloud.save}>
          <CloudUpload size={16} aria-hidden />
          {cloud.text}
          <span className={styles.badge}>PRO</span>
        </MenuItem>
      </Menu>
      <input
        ref={filePicker}
        type="file"
        hidden
        accept=".json,.vent.json"
        onChange={event => openFile(event.currentTarget)}
      />
      {replacedName !== undefined && (
        <ReplaceProjectDialog
          name={replacedName}
          onOpen={chooseFile}
          onClose={() => setReplacedName(undefined)}
        />
      )}
    </>
  )
}
