import type { CuttingDraft } from '@marlox/cutting-core'
import { Button } from '@marlox/ui'
import { Upload } from 'lucide-react'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { translate, translateMessage } from '../../language/translate.ts'
import { failureText } from '../../model/failure-text.ts'
import { BUFFER_FIELDS, type TableKind } from '../../model/order.ts'
import styles from './buffer.module.css'

const UNREADABLE = 'Не удалось прочитать файл.'

interface FileImportButtonProps {
  kind: TableKind
  busy: boolean
  /** The draft that the file is meant for. It stays the same record until its content changes. */
  scope: CuttingDraft
  /** Gets the buffer's text with that of the file below. */
  onImport: (text: string) => void
}

async function readFile(file: File, kind: TableKind): Promise<string> {
  const { readImportFile } = await import('./file-import.ts').catch(() =>
    Promise.reject(new Error(UNREADABLE)),
  )
  return readImportFile(file, kind)
}

export function FileImportButton({ kind, busy, scope, onImport }: FileImportButtonProps) {
  const [reading, setReading] = useState(false)
  const [error, setError] = useState('')
  const picker = useRef<HTMLInputElement>(null)
  const importNumber = useRef(0)
  const latest = useRef({ busy, scope })
  useLayoutEffect(() => {
    latest.current = { busy, scope }
  })
  useEffect(() => () => void importNumber.current++, [])

  async function importFile(file: File) {
    const number = ++importNumber.current
    const stillMeant = () => number === importNumber.current && latest.current.scope === scope
    setReading(true)
    setError('')
    try {
      const text = await readFile(file, kind)
      const above = scope[BUFFER_FIELDS[kind]].trimEnd()
      if (stillMeant() && !latest.current.busy) onImport((above && `${above}\n`) + text)
    } catch (failure) {
      if (stillMeant()) setError(failureText(failure, UNREADABLE))
    }
    if (number === importNumber.current) setReading(false)
  }

  return (
    <>
      <Button
        variant="link"
        disabled={busy || reading}
        aria-busy={reading}
        onClick={() => picker.current!.click()}
      >
        <Upload size={15} aria-hidden /> {translate(reading ? 'Читаем файл…' : 'Загрузить из файла')}
      </Button>
      <input
        ref={picker}
        hidden
        type="file"
        accept=".csv,.txt,text/csv,text/plain"
        aria-label={translate(kind === 'stocks' ? 'Файл заготовок' : 'Файл деталей')}
        onChange={({ target }) => {
          const file = target.files?.[0]
          target.value = ''
          if (file) void importFile(file)
        }}
      />
      {error && (
        <small role="alert" className={styles.importError}>
          {translateMessage(error)}
        </small>
      )}
    </>
  )
}
