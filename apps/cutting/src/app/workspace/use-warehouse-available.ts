import { liveQuery } from 'dexie'
import { useEffect, useState } from 'react'
import type { WorkspaceEditor } from './workspace-editor.ts'

/** Whether the warehouse has pieces that no calculation holds. It follows the changes of every tab. */
export function useWarehouseAvailable(editor: WorkspaceEditor): boolean {
  const [available, setAvailable] = useState(false)
  useEffect(() => {
    const watch = liveQuery(async () => editor.store.hasAvailableWarehouse()).subscribe(setAvailable, () => {
      setAvailable(false)
      editor.showMessage('Не удалось проверить доступные заготовки на складе.')
    })
    return () => watch.unsubscribe()
  }, [editor])
  return available
}
