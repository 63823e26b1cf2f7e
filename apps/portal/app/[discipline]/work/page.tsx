import type { Metadata } from 'next'
import { notFound } from 'next/navigation'
import { ModuleInDevelopmentPage } from '../../../modules/discipline-page/module-in-development-page.tsx'
import { resolveWorkPage, type WorkPage } from '../../../modules/disciplines.ts'

interface Props {
  params: Promise<{ discipline: string }>
}

export async function generateMetadata({ params }: Props): Promise<Metadata> {
  const work = resolveWorkPage((await params).discipline)
  return { title: workTitle(work), robots: { index: false, follow: true } }
}

function workTitle(work: WorkPage): string {
  if (work.kind === 'not-found') return 'Страница не найдена — Marlox'
  const subject = work.kind === 'editor' ? 'проектирование' : 'модуль в разработке'
  return `Marlox ${work.discipline.name} — ${subject}`
}

export default async function Page({ params }: Props) {
  const work = resolveWorkPage((await params).discipline)
  if (work.kind === 'not-found') notFound()
  return <ModuleInDevelopmentPage discipline={work.discipline} />
}
