import type { SearchObjectType, SearchResultCategory } from '../contract/search';

/** One place that the arrow keys reach: calling or faxing what was typed, a category's name, or one of its results. */
export interface ResultPlace {
  readonly type?: SearchObjectType;
  readonly id: string | number;
}

export const dialoutPlace: ResultPlace = { id: 'dialout' };
export const faxPlace: ResultPlace = { id: 'fax' };
export const headerId = 'none';

export const isSamePlace = (a: ResultPlace | undefined, b: ResultPlace | undefined) =>
  !!a && !!b && a.type === b.type && a.id === b.id;

/** In the order of the screen. */
export function placesIn(
  categories: readonly SearchResultCategory[],
  forNumber: readonly ResultPlace[],
): ResultPlace[] {
  return [
    ...forNumber,
    ...categories.flatMap(({ typeName: type, result, id }) => [
      { type, id: headerId },
      ...result.map((item) => ({ type, id: id(item) ?? '' })),
    ]),
  ];
}

/** Where the results begin for somebody who has not moved yet. */
export const firstPlace = (places: readonly ResultPlace[]): ResultPlace | undefined =>
  places.find(({ id }) => id !== headerId);

/** From the last place on to the first one, and back. */
export function movePlace(
  places: readonly ResultPlace[],
  from: ResultPlace | undefined,
  steps: number,
): ResultPlace | undefined {
  if (!Number.isFinite(steps) || !steps || !places.length) return from;
  const at = places.findIndex((place) => isSamePlace(place, from));
  if (at < 0) return firstPlace(places);
  return places[(((at + steps) % places.length) + places.length) % places.length];
}
