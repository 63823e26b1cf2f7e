/*
 * Fills a panel that has nothing to show with an icon, a title and a hint on what to do next.
 * EmptyInspector chooses between two such texts: with `calculated` it points to the calculation,
 * otherwise to selecting something in the model. Both go through PanelPlaceholder, which falls
 * back to the layers icon if none is given.
 */
import { EmptyState } from '@marlox/ui'
import { Calculator, Layers, type LucideIcon } from 'lucide-react'
import { toolIcons } from '../../tool-icons.ts'
import styles from './panel.module.css'

interface PanelPlaceholderProps {
  icon?: LucideIcon
  title: string
  description: string
}

export function PanelPlaceholder({ icon: Icon = Layers, title, description }: PanelPlaceholderProps) {
  return (
    <div className={styles.placeholder}>
      <EmptyState picture={<Icon size={27} strokeWidth={1.5} aria-hidden />} title={title}>
        <p>{description}</p>
      </EmptyState>
    </div>
  )
}

/** `calculated` stands for the results, which have nothing to show before a calculation. */
export function EmptyInspector({ calculated = false }: { calculated?: boolean }) {
  return calculated ? (
    <PanelPlaceholder
      icon={Calculator}
      title="Расчёт ещё не выполнен"
      description="Задайте ограничения и запустите подбор на вкладке «Расчёт»."
    />
  ) : (
    <PanelPlaceholder
      icon={toolIcons.select}
      title="Ничего не выбрано"
      description="Выберите участок, точку или элемент в модели."
    />
  )
}
