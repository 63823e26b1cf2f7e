/*
 * Draws the Russian download page from two constant lists. The platform list becomes the cards at
 * the top, the benefits list the items of the section below, so a change of wording is mostly made
 * in the lists and not in the markup. The version in the Windows caption comes from
 * desktopRelease. No card starts a download: its button is disabled whatever the platform.
 */
import {
  Command,
  Database,
  Download,
  FolderSync,
  type LucideIcon,
  Monitor,
  Terminal,
  Wifi,
} from 'lucide-react'
import type { Metadata } from 'next'
import { InformationHeading } from '../../components/information/information-heading.tsx'
import { ReleaseNote } from '../../components/information/release-note.tsx'
import { SiteFooter } from '../../components/site/site-footer.tsx'
import { Header } from '../../components/site/site-header.tsx'
import { SkipLink } from '../../components/site/site-shell.tsx'
import { desktopRelease } from '../../content/desktop-release.ts'

export const metadata: Metadata = {
  title: 'Скачать Marlox',
  description: 'Альфа-версия Marlox для настольного компьютера. Калькуляторы и справочник работают локально.',
}

interface DownloadPlatform {
  /**
   * Serves as the React key and picks the card's badge, so it must stay unique in the list. A
   * fourth platform needs its name added here first.
   */
  id: 'windows' | 'linux' | 'macos'
  title: string
  caption: string
  /**
   * Holds the component itself and not a drawn element, so that the card can set size and stroke.
   */
  icon: LucideIcon
}

/**
 * The cards stand in the order of this list. The version is put into the caption once, when the
 * module is loaded.
 */
const downloadPlatforms: DownloadPlatform[] = [
  {
    id: 'windows',
    title: 'Windows x64',
    caption: `Альфа-версия ${desktopRelease.version} · первый выпуск`,
    icon: Monitor,
  },
  { id: 'linux', title: 'Linux', caption: 'Standalone-версия для Linux', icon: Terminal },
  { id: 'macos', title: 'macOS', caption: 'Standalone-версия для macOS', icon: Command },
]

/**
 * Titles double as React keys below, so two benefits must not share one.
 */
const standaloneBenefits: { title: string; text: string; icon: LucideIcon }[] = [
  {
    title: 'Четыре инструмента',
    text: 'Теплотехнический калькулятор, тёплый пол, линейный раскрой и справочник «Условия строительства» доступны без интернета.',
    icon: Monitor,
  },
  {
    title: 'Данные в комплекте',
    text: 'База населённых пунктов и климата и схематичные карты находятся в папке приложения; тексты норм в неё не входят. Расчёты и настройки сохраняются локально.',
    icon: Database,
  },
  {
    title: 'Переносимая папка',
    text: 'Установщика нет: программа запускается из своей папки и в ней же хранит данные, поэтому папку можно перенести целиком.',
    icon: FolderSync,
  },
  {
    title: 'Первый альфа-выпуск',
    text: 'ИИ-функции ещё не подключены. Доступ к сети настраивается в приложении.',
    icon: Wifi,
  },
]

export default function DownloadPage() {
  return (
    <div className="qvr-site qvr-download" lang="ru">
      <SkipLink />
      <div className="qvr-band">
        <Header language="ru" downloadActive />
        <main id="main-content" className="qvr-container">
          <InformationHeading eyebrow="НАСТОЛЬНОЕ ПРИЛОЖЕНИЕ">
            <h1>
              Скачать
              <br />
              Marlox.
            </h1>
            <ReleaseNote />
          </InformationHeading>
          <div className="qvr-platforms">
            {downloadPlatforms.map(platform => (
              <PlatformCard key={platform.id} platform={platform} />
            ))}
          </div>
        </main>
      </div>
      <section className="qvr-benefits qvr-container" aria-labelledby="benefits-title">
        <p className="qvr-eyebrow">STANDALONE</p>
        <h2 id="benefits-title">Преимущества локальной версии.</h2>
        <ul>
          {standaloneBenefits.map(({ title, text, icon: Icon }) => (
            <li key={title} className="qvr-card">
              <Icon size={26} strokeWidth={1.4} aria-hidden />
              <h3>{title}</h3>
              <p>{text}</p>
            </li>
          ))}
        </ul>
      </section>
      <SiteFooter language="ru" />
    </div>
  )
}

/**
 * Renames icon to Icon while unpacking, because JSX takes a lower-case tag for an HTML element and
 * would not draw the component. The badge depends on the id alone: 'windows' gives «АЛЬФА-ВЕРСИЯ»,
 * while 'linux' and 'macos' both give «ВЕРСИЯ ГОТОВИТСЯ», as would a new id.
 */
function PlatformCard({ platform: { id, title, caption, icon: Icon } }: { platform: DownloadPlatform }) {
  return (
    <article className="qvr-night-card">
      <div className="qvr-platform-top">
        <Icon size={30} strokeWidth={1.3} aria-hidden />
        <span>{id === 'windows' ? 'АЛЬФА-ВЕРСИЯ' : 'ВЕРСИЯ ГОТОВИТСЯ'}</span>
      </div>
      <h2>{title}</h2>
      <p>{caption}</p>
      <button type="button" className="qvr-button" disabled>
        <Download size={18} aria-hidden /> Скоро
      </button>
    </article>
  )
}
