import * as external from 'next/dist/shared/lib/image-external'

/** Next's image component as its own build finds it; here its module arrives wrapped. */
const { default: image } = external as { default: unknown }
export default (image as { default: typeof external.default }).default
