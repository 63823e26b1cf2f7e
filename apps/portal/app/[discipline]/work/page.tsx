import type { Metadata } from 'next'
import { notFound } from 'next/navigation'
import { ModuleInDevelopmentPage } from '../../../components/discipline/module-in-development-page.tsx'
import { resolveWorkPage } from '../../../content/disciplines.ts'

interface Props {
  params: Promise<{ discipline: string }>
}

export async function generateMetadata({ params }: Props): Promise<Metadata> {
  const work = resolveWorkPage((await params).discipline)
  if (work.kind === 'not-found') notFound()
  const subject = work.kind === 'editor' ? 'проектирование' : 'модуль в разработке'
  return { title: `Marlox ${work.discipline.name} — ${subject}`, robots: { index: false, follow: true } }
}

export default async function Page({ params }: Props) {
  const work = resolveWorkPage((await params).discipline)
  if (work.kind === 'not-found') notFound()
  return <ModuleInDevelopmentPage discipline={work.discipline} />
}
