import { pdfResources } from '@marlox/pdf/resources'
import { pagePreset } from '../../tools/build/page-preset.ts'

// The studio has no mount yet: its page works from whatever folder it is given.
export default pagePreset({ base: './', plugins: [pdfResources()] })
