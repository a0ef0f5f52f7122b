import { computed, effect, signal, untracked, type WritableSignal } from '@angular/core';
import type { Observable } from 'rxjs';
import { askAgain } from '#api/contract/api-client';
import type { EntityId } from '#api/messages/envelope';
import { systemClock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import { getLogger } from '#foundation/contract/logging';
import type { ListDetailSettings, ListQuery, ListResult, SettingsSignal } from '../contract/list-details';

const log = getLogger('ListController');
const typingMsecs = 150;

export interface ListSource<Row extends object> {
  /** Ever new answers as long as somebody listens. */
  readonly observe: (query: ListQuery) => Observable<ListResult<Row>>;
  readonly getRowId: (row: Row) => EntityId | undefined;
}

/**
 * One page of a list, kept up to date. Whoever changes the settings or the search changes what is asked for. Made
 * inside an injection context, and over with it.
 */
export class ListController<Row extends object = object> {
  readonly result = signal<ListResult<Row> | undefined>(undefined);
  readonly rows = computed(() => this.result()?.list ?? []);
  readonly error = signal<unknown>(undefined);
  private readonly isAsking = signal(false);
  /** Also while somebody types: what is shown then is the answer to an earlier question. */
  readonly queryPending = computed(() => this.isAsking() || this.answered() !== this.searchTerm());
  /** The row that the arrow keys have reached. */
  readonly keyboardFocusIndex = signal<number | undefined>(undefined);
  readonly pageCount = computed(() =>
    Math.ceil((this.result()?.totalResults ?? 0) / this.settings().pageSize),
  );

  private readonly query = computed(
    (): ListQuery => {
      const {
        currentPage,
        pageSize,
        orderFieldName,
        orderFieldDescending,
        searchTerm = '',
      } = this.settings();
      return { currentPage, pageSize, orderFieldName, orderFieldDescending, searchTerm };
    },
    { equal: EqualityHelper.equals },
  );

  /** What was searched for when the server answered last. */
  private readonly answered = signal<string | undefined>(undefined);
  /** Takes what others have changed, as soon as nobody aims at a row that would move. */
  private waiting?: () => void;

  constructor(
    readonly settings: SettingsSignal,
    private readonly searchTerm: WritableSignal<string>,
    private readonly source: ListSource<Row>,
    private readonly isAimedAt: () => boolean = () => false,
  ) {
    // A list comes back as it was left.
    const kept = untracked(this.query).searchTerm;
    if (kept) searchTerm.set(kept);
    effect((onCleanup) => {
      const typed = searchTerm();
      // The server is not asked for each letter on the way there.
      if (typed !== untracked(this.query).searchTerm)
        onCleanup(systemClock.after(typingMsecs, () => this.change({ searchTerm: typed, currentPage: 1 })));
    });
    effect((onCleanup) => {
      const subscription = this.subscribe(this.query());
      onCleanup(() => subscription.unsubscribe());
    });
    effect(() => {
      if (!isAimedAt()) untracked(() => this.waiting?.());
    });
  }

  getRowId(row: Row): EntityId | undefined {
    return this.source.getRowId(row);
  }

  setCurrentPage(page: number): void {
    const currentPage = Math.max(1, Math.min(page, this.pageCount() || 1));
    this.change({ currentPage });
  }

  /** The first row of the present page stays in sight. */
  setPageSize(pageSize: number): void {
    const firstResult = this.result()?.firstResult ?? 0;
    this.change({ pageSize, currentPage: Math.floor(firstResult / pageSize) + 1 });
  }

  /** The other way round when the list is sorted by it already. */
  orderBy(orderFieldName: string): void {
    const { orderField, orderDescending } = this.order();
    const isSame = orderField === orderFieldName;
    this.change({ orderFieldName, orderFieldDescending: isSame && !orderDescending, currentPage: 1 });
  }

  readonly order = computed(() => {
    const { orderFieldName, orderFieldDescending = false } = this.settings();
    const result = this.result();
    return orderFieldName
      ? { orderField: orderFieldName, orderDescending: orderFieldDescending }
      : { orderField: result?.orderField, orderDescending: !!result?.orderDescending };
  });

  /** Moves through the rows; answers whether the key was one of its own. */
  pressKey(key: string): boolean {
    const { length } = this.rows();
    const at = this.keyboardFocusIndex() ?? -1;
    const { currentPage } = this.settings();
    if (!length) return false;
    if (key === 'ArrowDown') this.keyboardFocusIndex.set(Math.min(at + 1, length - 1));
    else if (key === 'ArrowUp') this.keyboardFocusIndex.set(Math.max(at - 1, 0));
    else if (key === 'PageDown') this.setCurrentPage(currentPage + 1);
    else if (key === 'PageUp') this.setCurrentPage(currentPage - 1);
    else return false;
    return true;
  }

  /** The row that Enter means: the reached one, or the only one that was found. */
  focusedRow(): Row | undefined {
    // Without an answer, there are only those of an earlier search.
    const rows = this.error() ? [] : this.rows();
    return rows[this.keyboardFocusIndex() ?? (rows.length === 1 && this.answered() ? 0 : -1)];
  }

  change(settings: Partial<ListDetailSettings>): void {
    this.settings.update((present) => ({ ...present, ...settings }));
  }

  private subscribe(query: ListQuery) {
    this.isAsking.set(true);
    this.waiting = undefined;
    const answers = this.source.observe(query).pipe(
      askAgain((error) => {
        this.isAsking.set(false);
        this.answered.set(query.searchTerm);
        log.reason('The list could not be read', error)();
        this.error.set(error);
      }),
    );
    // An answer may be there at once, while the effect still notes on what the question depends.
    return answers.subscribe((result) =>
      untracked(() => {
        const take = () => this.take(result, query);
        // The user has asked for the first answer, whatever it moves.
        if (!this.isAsking() && this.isAimedAt() && this.moves(result)) this.waiting = take;
        else take();
      }),
    );
  }

  private moves({ list }: ListResult<Row>): boolean {
    return this.rows().some((row, index) => {
      const next = list[index];
      return !next || this.getRowId(next) !== this.getRowId(row);
    });
  }

  private take(result: ListResult<Row>, { currentPage, searchTerm }: ListQuery): void {
    this.isAsking.set(false);
    this.waiting = undefined;
    this.error.set(undefined);
    const last = Math.max(1, Math.ceil(result.totalResults / this.settings().pageSize));
    // The only entries of the last page are gone.
    if (!result.list.length && last < currentPage) {
      this.change({ currentPage: last });
      return;
    }
    // Whoever searches for something else starts at the top.
    const isSameSearch = searchTerm === this.answered();
    this.answered.set(searchTerm);
    const reached = isSameSearch ? this.rows()[this.keyboardFocusIndex() ?? -1] : undefined;
    const id = reached && this.getRowId(reached);
    this.result.set(result);
    const index = result.list.findIndex((row) => id !== undefined && this.getRowId(row) === id);
    // Whoever has typed nothing means none of them yet.
    const isMeant = this.settings().listDetailMode === 'Lookup' && searchTerm && result.list.length;
    this.keyboardFocusIndex.set(index >= 0 ? index : isMeant ? 0 : undefined);
  }
}
