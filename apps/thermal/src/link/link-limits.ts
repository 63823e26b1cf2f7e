/** Bytes of a share code, check bytes included. */
export const SHARE_CODE_LIMIT = 1_048_576

/** Layers of one construction that a link may carry: far above any real wall, far below a hostile one. */
export const MAXIMUM_LAYERS = 1000

/** Texts in one list of a share code. */
export const MAXIMUM_TEXTS = 32

/** Characters of an address that the page still reads. */
export const LINK_QUERY_LIMIT = 8_388_608
