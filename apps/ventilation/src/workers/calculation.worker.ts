import { type CalculationRequest, handleCalculationRequest } from '@marlox/ventilation-core'

self.onmessage = ({ data }: MessageEvent<CalculationRequest>) =>
  self.postMessage(handleCalculationRequest(data))
