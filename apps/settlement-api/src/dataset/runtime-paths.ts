import { join, resolve } from 'node:path'

export const workspace = resolve(import.meta.dirname, '../../../..')

const temporary = join(workspace, '.local/settlements')
export const preparedRelease = join(temporary, 'prepared')
export const candidateDatabase = join(temporary, 'candidate.sqlite')

/** Made by the dataset tools and not kept under version control. */
const made = join(workspace, 'data/settlements')
/** The imported database that releases are made from. */
export const sourceDatabase = join(made, 'settlements.sqlite')
export const importReport = join(made, 'import-verification.json')
export const referenceData = join(made, 'reference')
export const runtimeRoot = join(made, 'runtime')
export const runtimeDatabase = join(runtimeRoot, 'settlements.sqlite')
export const runtimeReference = join(runtimeRoot, 'reference')

/** Pages that stand in for the norms to which the reference links. */
export const referenceDocuments = join(made, 'documents')
