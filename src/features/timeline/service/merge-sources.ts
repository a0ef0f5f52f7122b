import type { EntryBundle, SourceContent } from '../contract/sources';
import type { TimelineEntry } from '../entries/entry';

export const dateOf = ([first]: EntryBundle) => first?.date?.getTime() ?? 0;

const oldestOf = ({ bundles }: SourceContent) =>
  bundles.reduce((oldest, bundle) => {
    const date = dateOf(bundle);
    return date > 0 && date < oldest ? date : oldest;
  }, Number.POSITIVE_INFINITY);

/**
 * All entries in the order of time. None is older than what every source with more history has loaded: there would be
 * gaps, which fill while somebody reads.
 */
export function loadContentSorted(sources: readonly SourceContent[]): readonly TimelineEntry[] {
  const cuts = sources
    .filter(({ haveMore }) => haveMore)
    .map(oldestOf)
    .filter(Number.isFinite);
  const cut = Math.max(...cuts, Number.NEGATIVE_INFINITY);
  return sources
    .flatMap(({ bundles }) => bundles)
    .filter((bundle) => bundle.length && dateOf(bundle) >= cut)
    .sort((a, b) => dateOf(a) - dateOf(b))
    .flat();
}
