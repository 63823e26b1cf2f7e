import { answerRequest } from '@marlox/thermal-core'
import type { EnvelopeWorkerRequest } from '@marlox/thermal-core/types'

self.onmessage = ({ data }: MessageEvent<EnvelopeWorkerRequest>) => self.postMessage(answerRequest(data))
