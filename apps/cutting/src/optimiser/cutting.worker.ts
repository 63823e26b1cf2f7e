/*
 * Hands the data of each incoming message to the cutting optimiser and posts its replies back.
 */
import type { CuttingRequest } from './cutting-messages.ts'
import { createCuttingOptimiser } from './cutting-optimiser.ts'
import { createSearchHost } from './search-host.ts'

const answer = createCuttingOptimiser(reply => postMessage(reply), createSearchHost())

addEventListener('message', (event: MessageEvent<CuttingRequest>) => {
  void answer(event.data)
})
