import { UsageCounters } from '@marlox/product-analytics'
import { referenceAnalytics } from './reference-analytics.ts'

export function UsageFooter() {
  return (
    <UsageCounters
      source={referenceAnalytics}
      label="Посещения / посещения с выбором населённого пункта или раздела"
    />
  )
}
