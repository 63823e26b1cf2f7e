export { nextFileIsSaved } from './file-end.ts'
export { ToolTopBar } from './header/tool-top-bar.tsx'
export { registerSaveBeforeRestart } from './save-before-restart.ts'
