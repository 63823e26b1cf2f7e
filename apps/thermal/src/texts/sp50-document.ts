import { linkTo } from '../library/links.ts'

/** The text of SP 50.13330.2024, which the thermal protection panel refers to. */
export const sp50DocumentLink = linkTo('sp-50').url
