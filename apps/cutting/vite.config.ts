import { pagePreset } from '../../tools/build/page-preset.ts'

export default pagePreset({
  base: '/calculators/cutting-app/',
  // The report's worker is one file with its writer and fonts: once started, it has nothing more to load.
  worker: { rolldownOptions: { output: { codeSplitting: false } } },
})
