import { EmptyState } from '@marlox/ui'
import { useEffect, useState } from 'react'
import { loadOnce } from '../../controls/load-once.ts'
import { OnDemand } from '../../controls/on-demand.tsx'
import type { WarehousePosition, WarehouseState } from '../../model/warehouse-records.ts'
import type { CuttingWorkspaceStore } from '../../store/workspace-store.ts'

const loadWarehouseScreen = loadOnce(() => import('../../warehouse/warehouse.tsx'))

const WAITING = <EmptyState title="Открываем склад…" />
const FAILURE = (
  <p role="alert" className="ui-message is-risk">
    Не удалось открыть склад. Переключите вкладку, чтобы повторить.
  </p>
)

interface WarehouseTabProps {
  store: CuttingWorkspaceStore
  /** Of the shown workspace: with every other one the warehouse is read again. */
  revision: number
  generation: number
  busy: boolean
  onQuantity: (position: WarehousePosition, quantity: number) => void
}

export function WarehouseTab({ store, revision, generation, busy, onQuantity }: WarehouseTabProps) {
  const [read, setRead] = useState<
    { state: WarehouseState; revision: number; generation: number } | 'failed'
  >()
  // A sent quantity makes the screen anew; what the user types next must still reach the field they went to.
  const [focusKey, setFocusKey] = useState<string>()
  useEffect(() => {
    let wanted = true
    store.warehouse().then(
      state => wanted && setRead({ state, revision, generation }),
      () => wanted && setRead('failed'),
    )
    return () => {
      wanted = false
    }
  }, [store, revision, generation])

  if (read === 'failed') return FAILURE
  // The screen is made anew together with its data: an old quantity never shows again in between.
  return (
    <OnDemand load={loadWarehouseScreen} waiting={WAITING} failure={FAILURE}>
      {({ Warehouse }) =>
        read ? (
          <Warehouse
            key={read.generation}
            state={read.state}
            busy={busy || read.revision !== revision}
            focusKey={focusKey}
            onQuantity={(position, quantity, nextKey) => {
              setFocusKey(nextKey)
              onQuantity(position, quantity)
            }}
          />
        ) : (
          WAITING
        )
      }
    </OnDemand>
  )
}
