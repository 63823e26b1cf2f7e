import type { Metadata } from 'next'
import { HomePage } from '../components/marketing/home-page.tsx'
import { homeCopy } from '../modules/home-copy/index.ts'
import { isSupportedLanguage, type Language } from '../modules/language.ts'

interface Props {
  searchParams: Promise<{ lang?: string | string[] }>
}

export async function generateMetadata(props: Props): Promise<Metadata> {
  return homeCopy[await pageLanguage(props)].metadata
}

export default async function Page(props: Props) {
  return <HomePage initialLanguage={await pageLanguage(props)} />
}

async function pageLanguage({ searchParams }: Props): Promise<Language> {
  const { lang } = await searchParams
  return isSupportedLanguage(lang) ? lang : 'ru'
}
