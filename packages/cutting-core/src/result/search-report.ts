export type SearchTermination =
  'optimal' | 'stopped' | 'budget' | 'iteration-limit' | 'refinement-limit' | 'idle'

/** What a search has proven about its result, and why it ended. */
export interface SearchReport {
  fulfillmentProven: boolean
  boardCountProven: boolean
  newBoardCountProven: boolean
  newBoardCount: number
  lowerBoundNewBoards: number
  lowerBoundBoards: number
  allCriteriaProven: boolean
  termination: SearchTermination
  proofTimedOut: boolean
  proofElapsedMs: number
  refinementElapsedMs: number
}
