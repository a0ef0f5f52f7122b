import { environment } from '#foundation/contract/client';

/** The ids of the phone apps, by the edition under whose name the server sends their notifications. */
const appIds: Readonly<Record<string, readonly string[]>> = {
  orvanedev: ['example.orvane.phone.dev'],
  orvane: ['example.orvane.phone'],
  pellum: ['example.orvane.phone.pellum', 'example.pellum.phone'],
  brannik: ['example.orvane.phone.brannik', 'example.lintaro.phone'],
  quorra: ['example.orvane.phone.quorra', 'example.ferrowave.phone'],
  lucerno: ['example.orvane.phone.lucerno', 'example.lucerno.phone'],
  fastrel: ['example.orvane.phone.fastrel'],
  morvance: ['example.pivonex.phone', 'example.orvane.phone.morvance'],
};

const editionOf = new Map(
  Object.entries(appIds).flatMap(([edition, ids]) => ids.map((id) => [id, edition] as const)),
);

export const brandingOf = (appId: string | undefined): string =>
  editionOf.get(appId ?? '') ?? environment.edition.toLowerCase();
