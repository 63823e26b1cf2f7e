// The entry of `Marlox.exe` at the install root, which is made of this module and Node: built as `launcher.cjs`.
import { dirname, join } from 'node:path'
import { openLog } from './host/log.ts'
import { showFailure } from './launcher/failure-box.ts'
import { launch } from './launcher/launch.ts'
import { runRelease } from './launcher/run-release.ts'

const root = dirname(process.execPath)
const log = openLog(join(root, 'user-data/logs'))

launch(root, version => runRelease(root, version), log).then(
  code => {
    process.exitCode = code
  },
  ({ message }: Error) => {
    console.error(message)
    log(`Launch failed: ${message}`)
    process.exitCode = 1
    if (!process.env.MARLOX_DESKTOP_TEST_ROOT) {
      showFailure(
        'Marlox — ошибка запуска',
        `Файлы программы повреждены. Установите Marlox заново в ту же папку: ваши данные сохранятся.\n\n${message}`,
      )
    }
  },
)
