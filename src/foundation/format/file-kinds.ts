/**
 * Pictures that are no drawings, sound, films, PDF files and plain text: nothing in them runs. Browsers read the last
 * type of a list, and everything that ends with "+xml" as a page.
 */
const harmless =
  /^(image\/(?!svg)[\w.-]+|(audio|video)\/[\w.-]+|application\/pdf|text\/plain)(\s*;\s*[\w-]+=("[^",]*"|[\w.-]+))*$/i;

export const isHarmlessFile = (mimeType: string | null | undefined): boolean =>
  harmless.test(mimeType?.trim() ?? '');
