import type { Observable } from 'rxjs';
import type { SearchProvider, SearchQuery, SearchResultCategory } from '../contract/search';

const longestTerm = 1000;

type Found<Item> = Omit<SearchResultCategory<Item>, 'typeName' | 'title' | 'loading' | 'id'>;

export interface ObservedSource<Item> extends Pick<SearchProvider<Item>, 'type'> {
  readonly title: () => string;
  readonly id: SearchResultCategory<Item>['id'];
  readonly enabled?: () => boolean;
  readonly requiredRights?: SearchProvider['requiredRights'];
  readonly supportsWithPhoneNumberOnly?: boolean;
  find(query: SearchQuery): Observable<Found<Item>>;
}

/** Makes a provider of a source that tells its results as a stream. */
export function createProvider<Item>(source: ObservedSource<Item>): SearchProvider<Item> {
  const { type: typeName, title, id } = source;
  return {
    type: typeName,
    get enabled() {
      return source.enabled?.() ?? true;
    },
    requiredRights: source.requiredRights ?? [],
    supportsWithPhoneNumberOnly: !!source.supportsWithPhoneNumberOnly,
    search(query, callback) {
      let last: Found<Item> = { result: [] };
      const tell = (loading: boolean) => callback({ ...last, typeName, title: title(), id, loading });
      tell(true);
      const running = source
        .find({ ...query, searchTerm: query.searchTerm.slice(0, longestTerm) })
        .subscribe({
          next: (found) => {
            last = found;
            tell(false);
          },
          error: (failure: unknown) => {
            last = { result: [], failed: true, failure };
            tell(false);
          },
          complete: () => tell(false),
        });
      return { cancel: () => running.unsubscribe() };
    },
  };
}
