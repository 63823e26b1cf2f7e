'use client'

import { isDesktopPage } from '@marlox/product-shell/desktop-page'
import { useEffect, useState } from 'react'
import { desktopRelease } from '../../content/desktop-release.ts'

/** What can be had here. The same page is served by the web site and by the program itself. */
export function ReleaseNote() {
  const [inProgram, setInProgram] = useState(false)
  useEffect(() => setInProgram(isDesktopPage()), [])
  return (
    <p className="qvr-information-lead">
      {inProgram
        ? `Вы уже работаете в настольной версии ${desktopRelease.version}.`
        : 'Файлов для загрузки пока нет.'}
    </p>
  )
}
