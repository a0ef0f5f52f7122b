import { linkOfOthers } from '#ui/frame/shared/web-page';

/** Where a click on a value leads; only to pages and mails, whatever the value claims to be. */
export const linkTo = {
  Email: (value: string): string => `mailto:${encodeURIComponent(value.trim()).replaceAll('%40', '@')}`,
  Url(value: string, baseUrl?: string): string | undefined {
    const text = value.trim();
    const url = URL.parse(
      /^[a-z][a-z\d+.-]*:/i.test(text) && !/^[^/]*:\d/.test(text) ? text : `https://${text}`,
    );
    return url && ['http:', 'https:'].includes(url.protocol) ? linkOfOthers(url.href, baseUrl) : undefined;
  },
} as const;

/** What is shown of an address: the place it leads to. */
export const domainOf = (value: string): string => URL.parse(linkTo.Url(value) ?? '')?.hostname || value;
