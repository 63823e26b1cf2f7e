export { registerSaveBeforeRestart } from './save-before-restart.ts'
export { ToolTopBar } from './tool-top-bar.tsx'
