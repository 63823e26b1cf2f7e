'use client'

import { isDesktopPage } from '@marlox/product-shell/desktop-page'
import { Download } from 'lucide-react'
import { type MouseEvent, useState } from 'react'
import { desktopRelease } from '../../content/desktop-release.ts'

/** The files of the current release. They lie on the web site only: the program itself explains that. */
export function ReleaseFiles() {
  // Set by the first click inside the program and not reset, so the explanation stays while the
  // component is mounted.
  const [explained, setExplained] = useState(false)
  // Both links share this. On the web site it returns before preventDefault and the browser
  // downloads as usual. Asking at the click, not while rendering, keeps the server's markup equal
  // to the browser's.
  const explain = (event: MouseEvent) => {
    if (!isDesktopPage()) return
    event.preventDefault()
    setExplained(true)
  }
  return (
    <>
      <a className="qvr-button qvr-button-live" href={desktopRelease.installer} download onClick={explain}>
        <Download size={18} aria-hidden /> Скачать EXE · {desktopRelease.installerSize}
      </a>
      <a className="qvr-text-link" href={desktopRelease.portable} download onClick={explain}>
        Переносимая версия ZIP · {desktopRelease.portableSize}
      </a>
      <p role="status">
        {explained && 'Здесь программа уже установлена. Файлы для другого компьютера — на сайте Marlox.'}
      </p>
    </>
  )
}
