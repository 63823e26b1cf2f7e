import { pagePreset } from '../../../../../tools/build/page-preset.ts'

export default pagePreset({})
