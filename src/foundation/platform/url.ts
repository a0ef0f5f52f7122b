/** The page's own query as it was loaded, with its "?"; absent in the host and in workers. */
const currentQueryString = 'document' in globalThis ? globalThis.location?.search : undefined;

/** The raw value: neither "+" nor percent escapes are decoded. The name is one of ours, of letters alone. */
function extractQueryStringParameter(query: string | undefined, name: string): string | undefined {
  return query?.match(`(?:^|[&?])${name}=([^&]*)`)?.[1];
}

/** Takes a query without its "?"; a later value replaces an earlier one of the same name. */
function decodeQueryStringToMap(text: string): Map<string, string> {
  const decode = (part: string) => decodeURIComponent(part.replaceAll('+', ' '));
  const pairs = text.matchAll(/([^&=]+)=?([^&]*)/g);
  return new Map(Array.from(pairs, ([, name = '', value = '']) => [decode(name), decode(value)]));
}

export function isQueryParameterTrue(query: string | undefined, name: string): boolean {
  return ['true', '1', 't'].includes(extractQueryStringParameter(query, name)?.toLowerCase() ?? '');
}

export const UrlHelper = {
  currentQueryString,
  extractQueryStringParameter,
  decodeQueryStringToMap,
  decodeQueryStringToObject: (text: string) => Object.fromEntries(decodeQueryStringToMap(text)),
  getCurrentQueryParameter: (name: string) => extractQueryStringParameter(currentQueryString, name),
  isCurrentQueryParameterTrue: (name: string) => isQueryParameterTrue(currentQueryString, name),
};
