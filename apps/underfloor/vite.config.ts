import { compileSectionModule } from '@marlox/underfloor-core/compile-module'
import { pagePreset } from '../../tools/build/page-preset.ts'

export default pagePreset({
  base: '/calculators/Underfloor_heating/',
  plugins: [
    {
      name: 'compile-section-module',
      async buildStart() {
        await compileSectionModule()
      },
    },
  ],
})
