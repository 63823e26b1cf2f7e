import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { type PdfDefinition, writePdf } from '@marlox/pdf/writer'
import { DOCUMENT_LINKS } from './document-links.ts'

/** Number and title of the norm for which each file stands. */
const NORMS: Record<string, [number: string, title: string]> = {
  'sp115.pdf': ['СП 115.13330.2016', 'Геофизика опасных природных воздействий'],
  'sp20-complete.pdf': ['СП 20.13330.2016', 'Нагрузки и воздействия'],
  'sp22.pdf': ['СП 22.13330.2016', 'Основания зданий и сооружений'],
  'sp34-current.pdf': ['СП 34.13330, действующая редакция', 'Автомобильные дороги'],
  'sp50-published.pdf': ['СП 50.13330.2024, опубликованная редакция', 'Тепловая защита зданий'],
  'sp50.pdf': ['СП 50.13330.2024', 'Тепловая защита зданий'],
  'sp131-2025.pdf': ['СП 131.13330.2025', 'Строительная климатология'],
  'sp14.pdf': ['СП 14.13330.2018', 'Строительство в сейсмических районах'],
  'sp52.pdf': ['СП 52.13330.2016', 'Естественное и искусственное освещение'],
  'snip23.pdf': ['СНиП 23-05-95*', 'Естественное и искусственное освещение'],
}

/** Equal builds must give equal files. */
const CREATION_DATE = new Date('2026-01-01T00:00:00Z')

/** Writes a page in place of each norm that the reference links to, and the list of the links. */
export async function writeNormDocuments(folder: string): Promise<void> {
  mkdirSync(folder, { recursive: true })
  for (const [file, [number, title]] of Object.entries(NORMS)) {
    writeFileSync(join(folder, file), await writePdf(placeholder(number, title)))
  }
  writeFileSync(join(folder, 'index.json'), `${JSON.stringify(DOCUMENT_LINKS, null, 2)}\n`)
}

function placeholder(number: string, title: string): PdfDefinition {
  return {
    info: { title: `${number}. ${title}`, creationDate: CREATION_DATE },
    language: 'ru',
    pageMargins: [72, 120, 72, 72],
    defaultStyle: { color: '#263a43', fontSize: 12, lineHeight: 1.35 },
    content: [
      { text: 'НОРМАТИВНЫЙ ДОКУМЕНТ', color: '#6d7c84', fontSize: 9, characterSpacing: 0.6 },
      { text: number, bold: true, fontSize: 24, margin: [0, 8, 0, 0] },
      { text: `«${title}»`, fontSize: 15, margin: [0, 4, 0, 28] },
      {
        text: 'Текст документа не входит в эту сборку Marlox. Справочник называет пункт, таблицу или карту, из которых взято значение: найдите их в официальном издании.',
      },
      // The program has one window, and its viewer of documents no button that leads back.
      {
        text: 'В настольной программе назад ведёт Alt + стрелка влево.',
        color: '#6d7c84',
        margin: [0, 28, 0, 0],
      },
    ],
  }
}
