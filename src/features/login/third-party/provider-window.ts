import type { ProviderPageEnd } from './third-party-login';

const lookEveryMsecs = 300;

/** Opens a provider's page beside ours, and watches for the server's own page at the end of its way. */
export async function openProviderWindow(url: string): Promise<ProviderPageEnd> {
  const page = window.open('', 'provider-login', 'popup,width=800,height=700');
  if (!page) return 'refused';
  // A foreign page must not be able to lead ours elsewhere.
  page.opener = null;
  page.location.href = url;
  while (!page.closed) {
    const end = endOf(page);
    if (end) {
      page.close();
      return end;
    }
    await new Promise((resolve) => setTimeout(resolve, lookEveryMsecs));
  }
  return 'closed';
}

function endOf(page: Window): ProviderPageEnd | undefined {
  try {
    const { pathname, search } = page.location;
    if (pathname !== '/v2/openid/result') return undefined;
    return new URLSearchParams(search).get('correlationId') ? 'refused' : 'loggedIn';
  } catch {
    return undefined; // still with the provider, where we may not look
  }
}
