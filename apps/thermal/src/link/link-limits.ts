/** Layers of one construction that a link may carry: far above any real wall, far below a hostile one. */
export const MAXIMUM_LAYERS = 1000

/** Characters of an address that the page still reads. */
export const LINK_QUERY_LIMIT = 8_388_608
