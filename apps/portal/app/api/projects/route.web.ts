import { answerList, answerSave } from '@marlox/cloud-library'
import { cloudHandler } from '../../../worker/cloud-handler.ts'

export const GET = cloudHandler(answerList)
export const POST = cloudHandler(answerSave)
