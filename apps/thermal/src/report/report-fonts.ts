import sans from '@expo-google-fonts/arimo/400Regular/Arimo_400Regular.ttf?inline'
import sansBold from '@expo-google-fonts/arimo/700Bold/Arimo_700Bold.ttf?inline'
import mono from '@expo-google-fonts/ibm-plex-mono/400Regular/IBMPlexMono_400Regular.ttf?inline'
import monoBold from '@expo-google-fonts/ibm-plex-mono/700Bold/IBMPlexMono_700Bold.ttf?inline'

const base64 = (dataAddress: string) => dataAddress.slice(dataAddress.indexOf(',') + 1)

/** Embedded under the names by which the sheets ask for their faces. */
export const REPORT_FONTS = {
  fonts: {
    Arial: { normal: 'sans.ttf', bold: 'sans-bold.ttf' },
    monospace: { normal: 'mono.ttf', bold: 'mono-bold.ttf' },
  },
  vfs: {
    'sans.ttf': base64(sans),
    'sans-bold.ttf': base64(sansBold),
    'mono.ttf': base64(mono),
    'mono-bold.ttf': base64(monoBold),
  },
}
