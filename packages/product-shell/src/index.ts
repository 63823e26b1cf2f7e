export { ProductNavigationWrapper } from './product-navigation-wrapper.tsx'
export { registerSaveBeforeRestart } from './save-before-restart.ts'
