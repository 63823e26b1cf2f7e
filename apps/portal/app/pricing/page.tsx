/*
 * Draws the Russian price page: the statement that the product is free, then one card for each
 * paid operation in the list. The prices are fixed texts and nothing is calculated or ordered
 * here. What an operation covers is not printed on its card but handed to PricingHelp, which shows
 * it on a click.
 */
import { FileSpreadsheet, type LucideIcon, Sparkles } from 'lucide-react'
import type { Metadata } from 'next'
import { InformationHeading } from '../../components/information/information-heading.tsx'
import { PricingHelp } from '../../components/information/pricing-help.tsx'
import { SiteFooter } from '../../components/site/site-footer.tsx'
import { Header } from '../../components/site/site-header.tsx'
import { SkipLink } from '../../components/site/site-shell.tsx'

export const metadata: Metadata = {
  title: 'Цены — Marlox',
  description:
    'Marlox бесплатен для частного и коммерческого использования. Оплачиваются только отдельные AI-операции и формирование сметы работ и материалов.',
}

/**
 * Describes one card. Apart from the id, which is the React key, and the icon, its fields are
 * Russian texts shown as they stand.
 */
interface PaidOperation {
  id: string
  title: string
  /**
   * A finished text with its currency sign, not a number: it can hold a range such as «1,5–3 ₽»,
   * so it is of no use for sums.
   */
  priceLabel: string
  unit: string
  scope: string
  /**
   * The lines of the explanation; a single line still has to be an array.
   */
  details: string[]
  icon: LucideIcon
  /**
   * Names the button that opens the explanation. The browser test finds the button by this name,
   * so a new wording has to be changed there too.
   */
  help: string
}

/**
 * The cards follow this order, and their ids must differ.
 */
const paidOperations: PaidOperation[] = [
  {
    id: 'ai',
    title: 'AI-функции',
    priceLabel: '1,5–3 ₽',
    unit: 'за операцию',
    scope: 'ПО ЗАПРОСУ',
    details: [
      'Распознавание документов',
      'Генерация трёхмерной визуализации',
      'Другие операции с использованием AI-сервисов',
    ],
    icon: Sparkles,
    help: 'Что входит в AI-функции',
  },
  {
    id: 'estimate',
    title: 'Смета работ и материалов на раздел',
    priceLabel: '1 000 ₽',
    unit: 'за раздел',
    scope: 'ДОПОЛНИТЕЛЬНАЯ ОПЕРАЦИЯ',
    details: ['Оплата за формирование сметы работ и материалов для выбранного раздела проекта.'],
    icon: FileSpreadsheet,
    help: 'За что оплачивается смета',
  },
]

export default function PricingPage() {
  return (
    <div className="qvr-site qvr-pricing" lang="ru">
      <SkipLink />
      <div className="qvr-band">
        <Header language="ru" pricingActive />
        <main id="main-content" className="qvr-container">
          <InformationHeading eyebrow="ДОСТУП К MARLOX">
            <h1>Бесплатно.</h1>
            <p className="qvr-information-lead">
              Marlox полностью бесплатен для частного и коммерческого использования. Весь основной функционал
              доступен в полном объёме.
            </p>
          </InformationHeading>
          <section className="qvr-prices" aria-labelledby="prices-title">
            <h2 id="prices-title">Стоимость дополнительных операций</h2>
            <p className="qvr-information-lead">Эти операции ещё не подключены.</p>
            <div className="qvr-price-cards">
              {paidOperations.map(operation => (
                <PriceCard key={operation.id} operation={operation} />
              ))}
            </div>
          </section>
        </main>
      </div>
      <SiteFooter language="ru" />
    </div>
  )
}

/**
 * The icon is renamed with a capital because JSX would take a lower-case tag for an HTML element.
 * The help button stands beside the heading and not inside it, so its label does not become part
 * of the heading's text.
 */
function PriceCard({ operation }: { operation: PaidOperation }) {
  const { title, priceLabel, unit, scope, details, icon: Icon, help } = operation
  return (
    <article className="qvr-night-card">
      <div className="qvr-platform-top">
        <Icon size={28} strokeWidth={1.3} aria-hidden />
        <span>{scope}</span>
      </div>
      <div className="qvr-price-title">
        <h3>{title}</h3>
        <PricingHelp label={help} details={details} />
      </div>
      <strong className="qvr-price">{priceLabel}</strong>
      <span className="qvr-price-unit">{unit}</span>
    </article>
  )
}
