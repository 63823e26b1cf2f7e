import { answerDelete, answerLoad, answerPatch, answerSaveUnderId } from '@marlox/cloud-library'
import { cloudHandler } from '../../../../worker/cloud-handler.ts'

export const GET = cloudHandler(answerLoad)
export const PUT = cloudHandler(answerSaveUnderId)
export const PATCH = cloudHandler(answerPatch)
export const DELETE = cloudHandler(answerDelete)
