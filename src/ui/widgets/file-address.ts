/** Pictures that are no drawings, sound, films, PDF files and plain text: nothing in them runs. */
const harmless = /^(image\/(?!svg)[^;]+|(audio|video)\/[^;]+|application\/pdf|text\/plain)\s*(;|$)/i;

export const withParameter = (url: string, parameter: string): string =>
  `${url}${url.includes('?') ? '&' : '?'}${parameter}`;

export const asDownload = (url: string): string =>
  /[?&]download=true(&|$)/.test(url) ? url : withParameter(url, 'download=true');

/**
 * Where a click on a file of our server leads. Whatever could run something is fetched, never opened in place: there it
 * would act with all rights of its reader.
 */
export const fileAddress = (url: string, mimeType: string | undefined): string =>
  harmless.test(mimeType?.trim() ?? '') ? url : asDownload(url);
