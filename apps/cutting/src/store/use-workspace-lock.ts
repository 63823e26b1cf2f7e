import { useEffect, useState } from 'react'
import { openingFailureText } from '../model/failure-text.ts'
import type { CuttingWorkspace } from '../model/workspace.ts'
import type { CuttingWorkspaceStore } from './workspace-store.ts'

const LOCK_NAME = 'quenvar-cutting-v3-workspace'
const RETRY_MS = 1000

interface WorkspaceLock {
  /** The warehouse session that began with the lock; none while the tab only follows. */
  session?: string
  /** Why none could begin although no other tab edits. */
  failure?: string
}

/**
 * Makes this tab the one that edits, as soon as no other is. `accept` receives the workspace with which a session
 * begins.
 */
export function useWorkspaceLock(
  store: CuttingWorkspaceStore,
  accept: (workspace: CuttingWorkspace) => void,
): WorkspaceLock {
  const [session, setSession] = useState<string>()
  const [failure, setFailure] = useState<string>()

  useEffect(() => {
    if (!navigator.locks) return
    let ended = false
    let release = () => {}
    let retry: ReturnType<typeof setTimeout> | undefined

    async function hold(lock: Lock | null) {
      if (!lock || ended) return
      const released = Promise.withResolvers<void>()
      release = released.resolve
      const id = crypto.randomUUID()
      await store.load()
      if (ended) return
      const workspace = await store.beginWarehouseSession(id)
      if (ended) return
      accept(workspace)
      setSession(id)
      setFailure(undefined)
      await released.promise
    }

    async function request() {
      // A session that cannot begin is tried again like a lock that is taken.
      let refusal: string | undefined
      await navigator.locks.request(LOCK_NAME, { ifAvailable: true }, hold).catch(error => {
        refusal = openingFailureText(error)
      })
      if (ended) return
      setSession(undefined)
      setFailure(refusal)
      retry = setTimeout(request, RETRY_MS)
    }

    // A page in the back-forward cache must not keep the others from editing.
    function giveUp() {
      setSession(undefined)
      release()
    }

    void request()
    addEventListener('pagehide', giveUp)
    return () => {
      ended = true
      clearTimeout(retry)
      release()
      removeEventListener('pagehide', giveUp)
    }
  }, [store, accept])

  return { session, failure }
}
