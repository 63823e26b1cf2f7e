/*
 * Puts together the product page of one discipline: skip link, header and navigation, then hero,
 * story and invitation, then the footer. The same discipline object goes to the three main
 * sections, and its id also sets a class and the active navigation entry. The hero can link to an
 * anchor inside the story, so the two belong on one page.
 */
import { accentStyle, type Discipline } from '../../content/disciplines.ts'
import { DisciplineNavigation } from '../site/discipline-navigation.tsx'
import { SiteFooter } from '../site/site-footer.tsx'
import { Header } from '../site/site-header.tsx'
import { SkipLink } from '../site/site-shell.tsx'
import { ProductHero } from './product-hero.tsx'
import { ProductInvitation } from './product-invitation.tsx'
import { ProductStory } from './product-story.tsx'

export function DisciplineProductPage({ discipline }: { discipline: Discipline }) {
  return (
    <div
      className={`qvr-site qvr-product qvr-product-${discipline.id}`}
      lang="ru"
      style={accentStyle(discipline)}
    >
      <SkipLink />
      <Header />
      <div className="qvr-masthead">
        <DisciplineNavigation active={discipline.id} />
      </div>
      <main id="main-content">
        <ProductHero discipline={discipline} />
        <ProductStory discipline={discipline} />
        <ProductInvitation discipline={discipline} />
      </main>
      <SiteFooter />
    </div>
  )
}
