import { answerUnderlayDownload, answerUnderlayUpload } from '@marlox/cloud-library'
import { cloudHandler } from '../../../../../../worker/cloud-handler.ts'

export const GET = cloudHandler(answerUnderlayDownload)
export const POST = cloudHandler(answerUnderlayUpload)
