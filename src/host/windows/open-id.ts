/** What a redirect says about a login at an outside provider; nothing while the login goes on. */
export function openIdResult(url: string): { readonly error?: string } | undefined {
  if (!URL.canParse(url)) return undefined;
  const { pathname, searchParams } = new URL(url);
  // Only the path counts: a provider's own address may name the result page in a parameter.
  if (pathname !== '/v2/openid/result') return undefined;
  return { error: searchParams.get('correlationId') || undefined };
}
