/** Shares one load among all calls. A failed load is forgotten, so that the next call tries again. */
export function loadOnce<Module>(loader: () => Promise<Module>): () => Promise<Module> {
  let loading: Promise<Module> | undefined
  return () => {
    loading ??= loader().catch(error => {
      loading = undefined
      throw error
    })
    return loading
  }
}
