/** The editions of the application; the first is the default. */
export type Branding = 'Orvane' | 'Pellum' | 'Quorra' | 'Lucerno' | 'Fastrel' | 'Brannik' | 'Morvance';

const marks: Readonly<Record<Branding, { userAgent: string; urlScheme: string }>> = {
  Orvane: { userAgent: 'OrvanePravenor', urlScheme: 'orvanepvx' },
  Pellum: { userAgent: 'PellumPravenor', urlScheme: 'pellumpvx' },
  Quorra: { userAgent: 'OrvaneSabrelPravenor', urlScheme: 'orvanesabrelpvx' },
  Lucerno: { userAgent: 'lucernoPravenor', urlScheme: 'lucernopvx' },
  Fastrel: { userAgent: 'FastrelPravenor', urlScheme: 'fastrelpvx' },
  Brannik: { userAgent: 'Nimbara', urlScheme: 'nimbara' },
  Morvance: { userAgent: 'PivonexCenter', urlScheme: 'pivonex' },
};

/** The word by which servers know this edition. */
export function brandingUserAgent(branding: Branding | undefined): string {
  return branding ? (marks[branding]?.userAgent ?? '') : '';
}

/** The scheme of links that open the application. */
export function brandingAppUrlScheme(branding: Branding | undefined): string | undefined {
  return branding && marks[branding]?.urlScheme;
}
