import { pagePreset } from '../../tools/build/page-preset.ts'

export default pagePreset({
  base: '/calculators/cutting-app/',
  // A chunk that failed to load is fetched again, but a style sheet of its own would not be.
  build: { cssCodeSplit: false },
  // The report's worker is one file with its writer and fonts: once started, it has nothing more to load.
  worker: { rolldownOptions: { output: { codeSplitting: false } } },
})
