// Runs before every top-level page of the window, in a world of its own. A sandboxed window takes it only as a
// CommonJS module: built as `preload.cjs`.
import { contextBridge, type IpcRendererEvent, ipcRenderer } from 'electron'
import { pageBridge } from './host/page-bridge.ts'

contextBridge.exposeInMainWorld(
  'marloxDesktop',
  pageBridge({
    request: (channel, value) => ipcRenderer.invoke(channel, value),
    subscribe(channel, f) {
      const listener = (_event: IpcRendererEvent, value: unknown) => f(value)
      ipcRenderer.on(channel, listener)
      return () => void ipcRenderer.off(channel, listener)
    },
  }),
)
