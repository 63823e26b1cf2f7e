/*
 * Renders a link for each discipline in that discipline's accent, inside ProductNavigation, which
 * is told the active id as well.
 */
import { accentStyle, DISCIPLINES, disciplinePath } from '../../content/disciplines.ts'
import { DisciplineIcon } from './discipline-icon.tsx'
import { ProductNavigation } from './product-navigation.tsx'
import { SiteLink } from './site-link.tsx'

/**
 * Without `active`, or with an id that is not in the list, no link is marked: an undefined
 * aria-current leaves the attribute out.
 */
export function DisciplineNavigation({ active }: { active?: string }) {
  return (
    <ProductNavigation active={active}>
      {DISCIPLINES.map(discipline => (
        <SiteLink
          key={discipline.id}
          href={disciplinePath(discipline.id)}
          style={accentStyle(discipline)}
          aria-current={discipline.id === active ? 'page' : undefined}
        >
          <DisciplineIcon id={discipline.id} size={18} />
          {discipline.shortLabel}
        </SiteLink>
      ))}
    </ProductNavigation>
  )
}
