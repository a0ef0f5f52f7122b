import { signal } from '@angular/core';
import { EventDispatcher } from '#foundation/contract/events';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import type { RightsService } from '#ui/frame/contract/rights';
import {
  GlobalSearchService,
  type SearchHandle,
  type SearchProvider,
  type SearchRequest,
  type SearchResultCategory,
} from '../contract/search';

export class GlobalSearchServiceImpl extends GlobalSearchService {
  private readonly focusMoves = new EventDispatcher<number>();
  readonly onMoveResultItemFocus = this.focusMoves.expose();
  private readonly choices = new EventDispatcher<boolean>();
  readonly onSelectOpenResultItem = this.choices.expose();
  private readonly focusRequests = new EventDispatcher();
  readonly onFocusGlobalSearch = this.focusRequests.expose();
  readonly focusedResult = signal<string | undefined>(undefined);
  private readonly providers: SearchProvider[];

  /** The categories stand in the order of their providers. */
  constructor(
    providers: readonly SearchProvider[],
    private readonly rights: Pick<RightsService, 'hasRight'>,
  ) {
    super();
    this.providers = [...providers];
  }

  addProvider(provider: SearchProvider): void {
    this.providers.push(provider);
  }

  search(
    request: SearchRequest,
    maxResultsOne: number,
    maxResultsAll: number,
    callback: (categories: readonly SearchResultCategory[]) => void,
  ): SearchHandle {
    const wanted = this.providers.filter((provider) => this.isAsked(provider, request));
    const found: (SearchResultCategory | undefined)[] = wanted.map(() => undefined);
    const query = {
      searchTerm: PhonenumberHelper.readNumber(request.searchTerm),
      searchFilters: request.searchFilters,
      onlyWithPhoneNumbers: request.onlyResultsWithPhoneNumbers,
      maxResults: wanted.length === 1 ? maxResultsOne : maxResultsAll,
    };
    if (!wanted.length) callback([]);
    const searches = wanted.map((provider, place) =>
      provider.search(query, (category) => {
        found[place] = category;
        // Before the others have begun, nothing can be said of the whole.
        if (found.every((one) => one)) callback([...found] as SearchResultCategory[]);
      }),
    );
    return {
      cancel: () => {
        for (const search of searches) search.cancel();
      },
    };
  }

  moveResultItemFocus(steps: number): void {
    this.focusMoves.trigger(steps);
  }

  selectFocusedResultItem(isSeen: boolean): void {
    this.choices.trigger(isSeen);
  }

  focusGlobalSearch(event?: KeyboardEvent): void {
    event?.preventDefault();
    this.focusRequests.trigger();
  }

  private isAsked(provider: SearchProvider, request: SearchRequest): boolean {
    const { objectTypes, onlyResultsWithPhoneNumbers } = request;
    return (
      provider.enabled &&
      provider.requiredRights.every((right) => this.rights.hasRight(right)) &&
      (!objectTypes?.length || objectTypes.includes(provider.type)) &&
      (!onlyResultsWithPhoneNumbers || provider.supportsWithPhoneNumberOnly)
    );
  }
}
