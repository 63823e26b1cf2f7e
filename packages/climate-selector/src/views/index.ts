export { ClimateChart } from './climate-chart.tsx'
export { ClimateSearch } from './climate-search.tsx'
export { ClimateStrip } from './climate-strip.tsx'
export { SettlementSearchBox } from './settlement-search-box.tsx'
