import type { WritableSignal } from '@angular/core';
import { UserRight } from '#api/messages/roles';
import type { IEvent } from '#foundation/contract/events';
import { printable } from '#foundation/equality/presence';

export type SearchObjectType =
  | 'ChatRoomPresence'
  | 'Documentation'
  | 'ContactList'
  | 'Contact'
  | 'RouteBuddy'
  | 'Redial'
  | 'LocalAddressbookEntry'
  | 'NavigationApp';

export type ContactListType = 'Both' | 'Company' | 'Person';

export interface SearchFilter {
  readonly textFilter: ContactListType;
}

const longestTerm = 200;

/** One search as the user has set it up. */
export class SearchRequest {
  static readonly searchTermMaxLength = longestTerm;
  static readonly empty = new SearchRequest(undefined, '', []);

  readonly searchTerm: string;
  readonly searchFilters?: readonly SearchFilter[];

  /** Without object types, everything is searched. */
  constructor(
    readonly objectTypes?: readonly SearchObjectType[],
    searchTerm = '',
    searchFilters?: readonly SearchFilter[],
    readonly onlyResultsWithPhoneNumbers = false,
  ) {
    this.searchTerm = printable(searchTerm.slice(0, longestTerm));
    this.searchFilters = objectTypes && searchFilters;
  }

  get hasSearchTerm(): boolean {
    return this.searchTerm !== '';
  }

  get hasObjectType(): boolean {
    return !!this.objectTypes?.length;
  }

  get hasSearchFilters(): boolean {
    return !!this.searchFilters?.length;
  }

  get empty(): boolean {
    return !this.hasSearchTerm && !this.hasObjectType && !this.hasSearchFilters;
  }
}

/** What one source has found. */
export interface SearchResultCategory<Item = unknown> {
  readonly typeName: SearchObjectType;
  /** Already translated. */
  readonly title: string;
  readonly loading: boolean;
  readonly failed?: boolean;
  /** An error, or ready text. */
  readonly failure?: unknown;
  readonly result: readonly Item[];
  readonly hasMore?: boolean;
  /** All matches, where the source counts them. */
  readonly fullCount?: number;
  readonly searchFilters?: readonly SearchFilter[];
  readonly id: (item: Item) => string | number | undefined;
}

export interface SearchHandle {
  cancel(): void;
}

export interface SearchQuery {
  readonly searchTerm: string;
  readonly searchFilters?: readonly SearchFilter[];
  readonly onlyWithPhoneNumbers: boolean;
  readonly maxResults: number;
}

/** Searches one source. */
export interface SearchProvider<Item = unknown> {
  readonly type: SearchObjectType;
  readonly enabled: boolean;
  /** The user needs all of them. */
  readonly requiredRights: readonly UserRight[];
  readonly supportsWithPhoneNumberOnly: boolean;
  /** Tells the whole category each time it changes, first of all that it is loading. */
  search(query: SearchQuery, callback: (category: SearchResultCategory<Item>) => void): SearchHandle;
}

/** Searches everything at once, and lets the search field steer the results. */
export abstract class GlobalSearchService {
  /** `maxResultsOne` counts where a single kind is searched, `maxResultsAll` for each of several kinds. */
  abstract search(
    request: SearchRequest,
    maxResultsOne: number,
    maxResultsAll: number,
    callback: (categories: readonly SearchResultCategory[]) => void,
  ): SearchHandle;
  /** For features that bring a source of their own. */
  abstract addProvider(provider: SearchProvider): void;

  abstract moveResultItemFocus(steps: number): void;
  /** What is not seen yet is chosen as soon as it is found. */
  abstract selectFocusedResultItem(isSeen: boolean): void;
  abstract focusGlobalSearch(event?: KeyboardEvent): void;
  /** The element of the result that Enter would choose, by its id: the keyboard itself stays in the field. */
  abstract readonly focusedResult: WritableSignal<string | undefined>;
  abstract readonly onMoveResultItemFocus: IEvent<number>;
  abstract readonly onSelectOpenResultItem: IEvent<boolean>;
  abstract readonly onFocusGlobalSearch: IEvent;
}
