import type { Metadata } from 'next'
import { notFound } from 'next/navigation'
import { DisciplineProductPage } from '../../components/discipline/discipline-product-page.tsx'
import { disciplineById } from '../../content/disciplines.ts'

interface Props {
  params: Promise<{ discipline: string }>
}

export async function generateMetadata({ params }: Props): Promise<Metadata> {
  const discipline = disciplineById((await params).discipline)
  if (!discipline) notFound()
  const { id, name, label, description } = discipline
  return { title: `Marlox ${name} — ${id === 'walls' ? 'проектирование стен' : label}`, description }
}

export default async function Page({ params }: Props) {
  const discipline = disciplineById((await params).discipline)
  if (!discipline) notFound()
  return <DisciplineProductPage discipline={discipline} />
}
