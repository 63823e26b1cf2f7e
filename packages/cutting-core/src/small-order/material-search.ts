import type { ResolvedStock } from '../order/input.ts'
import type { CuttingBin, CuttingPiece } from '../result/build-result.ts'
import { compareVectors, MINUS_PIECES, NEW_BOARDS, scoreBins } from '../search/score.ts'
import { BoardBounds } from './board-bounds.ts'
import { buildMaterialModel, type MaterialModel } from './material-model.ts'
import { uniformProfileProven } from './uniform-profile.ts'

/** The best plan of one material so far, and what is proven about it. */
export class MaterialSearch {
  readonly model: MaterialModel
  readonly bounds: BoardBounds
  best: CuttingBin[]
  bestScore: number[]
  /** Proven least number of boards for as many pieces as the best plan places. */
  lowerBound = 0
  lowerBoundNewBoards = 0
  fulfillmentProven = false
  boardCountProven = false
  newBoardCountProven = false
  allProven = false
  /** A bound on new boards that was proven apart from the plain ones. */
  #provenBound = 0
  mostPieces = Number.POSITIVE_INFINITY

  constructor(pieces: CuttingPiece[], stocks: ResolvedStock[], start: CuttingBin[]) {
    this.model = buildMaterialModel(pieces, stocks)
    this.bounds = new BoardBounds(this.model)
    this.best = start
    this.bestScore = scoreBins(start)
    this.#refreshProof()
  }

  get placed(): number {
    return -this.bestScore[MINUS_PIECES]!
  }

  get newBoards(): number {
    return this.bestScore[NEW_BOARDS]!
  }

  get primaryProven(): boolean {
    return this.newBoardCountProven
  }

  #refreshProof(): void {
    const { model, bounds, placed } = this
    const { initialCounts, initialStock } = model
    const mostPieces = Math.min(this.mostPieces, bounds.upperCount(initialCounts, initialStock))
    if (placed === mostPieces) this.fulfillmentProven = true

    const finite = (bound: number) => (Number.isFinite(bound) ? bound : 0)
    const plain = finite(bounds.bounds(initialCounts, initialStock, placed))
    this.lowerBound = model.hasWarehouse ? plain : Math.max(plain, this.#provenBound)
    const reached = this.fulfillmentProven && this.lowerBound === this.best.length
    this.boardCountProven = reached || (this.boardCountProven && !model.hasWarehouse)
    if (this.boardCountProven) this.lowerBound = this.best.length

    const plainNew = finite(bounds.newBounds(initialCounts, initialStock, placed))
    this.lowerBoundNewBoards = Math.max(plainNew, this.#provenBound)
    if (this.fulfillmentProven && this.lowerBoundNewBoards === this.newBoards) this.newBoardCountProven = true
    if (this.newBoardCountProven) this.lowerBoundNewBoards = this.newBoards

    if (this.primaryProven && uniformProfileProven(model, this.bestScore)) this.allProven = true
  }

  /** Takes a plan that is strictly better than the best. */
  consider(bins: CuttingBin[]): boolean {
    const score = scoreBins(bins)
    if (compareVectors(score, this.bestScore) >= 0) return false
    this.best = bins.map(bin => ({ ...bin, pieces: [...bin.pieces] }))
    this.bestScore = score
    this.#refreshProof()
    return true
  }

  /** No plan places more pieces than this. */
  limitPieces(mostPieces: number): void {
    if (mostPieces >= this.mostPieces) return
    this.mostPieces = mostPieces
    this.#refreshProof()
  }

  /** Every plan that places as many pieces as can be placed needs this many new boards. */
  raiseBound(newBoards: number): void {
    if (!this.fulfillmentProven || newBoards <= this.#provenBound) return
    this.#provenBound = newBoards
    this.#refreshProof()
  }

  /** A search has tried everything: nothing places more pieces, or as many on fewer new boards. */
  provePrimary(): void {
    this.fulfillmentProven = true
    this.newBoardCountProven = true
    if (!this.model.hasWarehouse) this.boardCountProven = true
    this.#refreshProof()
  }

  proveAll(): void {
    this.allProven = true
    this.provePrimary()
  }
}
