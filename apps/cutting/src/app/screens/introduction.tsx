import { Button, readStored, writeStored } from '@marlox/ui'
import { useState } from 'react'
import { translate } from '../../language/translate.ts'
import styles from './introduction.module.css'

const HIDDEN_KEY = 'quenvar-cutting-intro-hidden'

export function Introduction() {
  const [visible, setVisible] = useState(() => readStored(HIDDEN_KEY) !== '1')
  if (!visible) return null
  function hide() {
    setVisible(false)
    writeStored(HIDDEN_KEY, '1')
  }
  return (
    <section className={`ui-panel ${styles.introduction}`}>
      <div>
        <p className={styles.caption}>{translate('Назначение')}</p>
        <h1>{translate('Калькулятор линейного раскроя')}</h1>
        <p>{translate('Доски, брус, трубы, профиль, арматура, ...')}</p>
      </div>
      <div>
        <h2 className={styles.caption}>{translate('Результат')}</h2>
        <p>
          {translate(
            'Распределите детали по заготовкам: узнайте расход материала, расположение резов и размеры оставшихся обрезков.',
          )}
        </p>
      </div>
      <div>
        <h2 className={styles.caption}>{translate('Возможности')}</h2>
        <p>
          <strong>
            {translate(
              'Групповой ввод. Копируйте таблицы из Excel или OpenOffice и вставляйте их в калькулятор.',
            )}
          </strong>
        </p>
        <p>
          {translate(
            'Импортируйте списки из CSV и TXT. Быстрый расчёт и оптимизация с учётом пропила, сохранение расчётов, склад заготовок и остатков, схемы раскроя и экспорт PDF/CSV.',
          )}
        </p>
      </div>
      <Button variant="link" className={styles.hide} onClick={hide}>
        {translate('Больше не показывать')}
      </Button>
    </section>
  )
}
