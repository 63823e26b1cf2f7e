import { isSupportedLanguage, type Language } from '@marlox/product-shell/language'
import type { Metadata } from 'next'
import { HomePage } from '../components/home/home-page.tsx'

interface Props {
  searchParams: Promise<{ lang?: string | string[] }>
}

/** The page draws its title and description itself, since they follow the language in the window. */
export const metadata: Metadata = { title: null, description: null }

export default async function Page(props: Props) {
  return <HomePage initialLanguage={await pageLanguage(props)} />
}

async function pageLanguage({ searchParams }: Props): Promise<Language> {
  const { lang } = await searchParams
  return isSupportedLanguage(lang) ? lang : 'ru'
}
