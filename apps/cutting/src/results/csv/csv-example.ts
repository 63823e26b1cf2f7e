/** What the writer gives for three boards. It carries these record types in every language. */
export const CSV_EXAMPLE = 'раскрой;доска_200;6000;3;0;1200;2403;3606\nостаток;доска_200;6000;3;0;2391'
