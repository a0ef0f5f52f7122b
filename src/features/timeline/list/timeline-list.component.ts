import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  ChangeDetectorRef,
  Component,
  computed,
  contentChild,
  DestroyRef,
  ElementRef,
  effect,
  forwardRef,
  inject,
  input,
  linkedSignal,
  signal,
  TemplateRef,
  untracked,
} from '@angular/core';
import { injectAim } from '#ui/widgets/aim';
import { RowsInView } from '#ui/widgets/playback';
import { keepRows } from './kept-rows';
import { type Anchor, anchorAt, Offsets, positionOf } from './offsets';

export interface ListRow {
  readonly key: string;
}

/** Which rows are on the page, and what is to be seen of them. */
export interface View {
  readonly top: number;
  readonly bottom: number;
}

/** Rows beyond the edges, so that fast scrolling never meets an empty page. */
const overscan = 500;
/** So close to an end counts as there. */
const nearEnd = 20;
/** The browser itself can keep in place what is being read, even while a wheel turns. */
const keepsPlace = globalThis.CSS?.supports?.('overflow-anchor', 'auto') ?? false;

/** Where a row was. */
interface Standing {
  readonly item: Element;
  readonly top: number;
}

const movedBy = ({ item, top }: Standing) => (item.isConnected ? item.getBoundingClientRect().top - top : 0);

/**
 * A list of any length and of rows of any height, of which only those near the view are on the page. Whatever is being
 * read stays where it is while rows around it arrive, go or grow.
 */
@Component({
  selector: 'timeline-entry-list',
  imports: [NgTemplateOutlet],
  providers: [{ provide: RowsInView, useExisting: forwardRef(() => TimelineEntryListComponent) }],
  // Who reads at the newest end stays there, whatever goes above; else it would look as if they had scrolled.
  host: {
    role: 'list',
    '[style.overflow-anchor]': "atNewest() ? 'none' : null",
    '(focusin)': 'hold($event)',
    '(focusout)': 'release($event)',
  },
  template: `
    <div class="space" [style.height.px]="before()"></div>
    @for (row of drawn(); track row.key) {
      @let index = offsets().indexOf(row.key)!;
      @let isAway = index < range().start || index >= range().end;
      <div
        class="item"
        role="listitem"
        [class.away]="isAway"
        [class.gone]="gone().includes(row)"
        [style.top.px]="isAway ? offsets().top(index) : null"
        [attr.data-key]="row.key"
        [attr.aria-posinset]="index + 1"
        [attr.aria-setsize]="kept().length"
      >
        <ng-container [ngTemplateOutlet]="template()" [ngTemplateOutletContext]="{ $implicit: row }" />
      </div>
    }
    <div class="space" [style.height.px]="after()"></div>
  `,
  styles: `
    :host { display: block; position: relative; }
    .space { overflow-anchor: none; }
    /* The margins of the content belong to the height of its row. */
    .item { position: relative; display: flow-root; contain: layout style; }
    .gone { visibility: hidden; }
    .away { position: absolute; inset-inline: 0; overflow-anchor: none; }
  `,
})
export class TimelineEntryListComponent<Row extends ListRow> implements RowsInView {
  readonly rows = input<readonly Row[]>([]);
  /** Until a row has been on the page. */
  readonly estimate = input<(row: Row) => number>(() => 48);
  readonly scroller = input.required<HTMLElement>();
  /** So many pixels at the top of the view lie under something else. */
  readonly covered = input(0);
  /** What is new comes there, and who reads there sees it at once. */
  readonly growsAt = input<'start' | 'end'>('end');

  /** Without its descendants: every condition inside a row counts as a template, too. */
  protected readonly template = contentChild.required<TemplateRef<{ $implicit: Row }>>(TemplateRef, {
    descendants: false,
  });
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly changes = inject(ChangeDetectorRef);

  private readonly aim = injectAim(this.element);
  /** While somebody aims at one, none comes in above it, and none gives up its room. */
  protected readonly kept = linkedSignal<
    { readonly rows: readonly Row[]; readonly aiming: boolean },
    readonly Row[]
  >({
    source: () => ({ rows: this.rows(), aiming: !!this.aim() }),
    computation: ({ rows, aiming }, last) =>
      aiming && last ? keepRows(last.value, rows, untracked(this.growsAt)) : rows,
  });

  /** Only their room is left. */
  protected readonly gone = computed(() => {
    if (!this.aim()) return [];
    const rows = new Set(this.rows());
    return this.kept().filter((row) => !rows.has(row));
  });

  private readonly heights = new Map<string, number>();
  private readonly measured = signal(0);
  private readonly viewHeight = signal(0);
  /** Either the place that the user reads at, or the end at which the list grows. */
  private readonly place = linkedSignal<'start' | 'end', Anchor | 'newest'>({
    source: this.growsAt,
    computation: () => 'newest',
  });
  /** Whoever reads at the newest end comes along with it only when they no longer aim at a row. */
  private readonly aimedAt = linkedSignal<Anchor | undefined>(() => {
    const row = this.aim()?.closest<HTMLElement>('[data-key]');
    if (!row?.isConnected || this.place() !== 'newest') return undefined;
    const offset = this.scroller().getBoundingClientRect().top - row.getBoundingClientRect().top;
    return { key: row.dataset.key!, offset };
  });
  /** The page has to be scrolled there, which the browser does not do by itself. */
  private forced = true;
  private lastPosition = 0;
  /** The browser has the wrong row to keep in its place, or none, as nothing was drawn yet where the user came. */
  private isMisled = false;
  /** What stood where when the end was last reached; nothing after the scroller has got another size. */
  private atEnd?: { readonly highest: Standing; readonly scrollTop: number };

  private readonly rowOffsets = computed(() => {
    const [rows, estimate] = [this.kept(), this.estimate()];
    const heightOf = (index: number) => this.heights.get(rows[index]!.key) ?? estimate(rows[index]!);
    return new Offsets(
      rows.map(({ key }) => key),
      heightOf,
    );
  });
  /** The same list changes as its rows are measured; whoever asks here, hears of it. */
  protected readonly offsets = () => {
    this.measured();
    return this.rowOffsets();
  };

  private readonly position = computed(() => {
    const [place, offsets] = [this.aimedAt() ?? this.place(), this.offsets()];
    if (place !== 'newest') return positionOf(offsets, place) ?? this.lastPosition;
    return this.growsAt() === 'start' ? 0 : Math.max(0, offsets.total - this.viewHeight());
  });

  protected readonly range = computed(
    () => {
      const [offsets, position] = [this.offsets(), this.position()];
      const start = offsets.indexAt(position - overscan);
      const end = offsets.indexAt(position + this.viewHeight() + overscan) + 1;
      return { start, end };
    },
    { equal: (a, b) => a.start === b.start && a.end === b.end },
  );
  protected readonly shown = computed(() => this.kept().slice(this.range().start, this.range().end));
  /** Holds the keyboard, and keeps it while the user scrolls elsewhere. */
  private readonly held = signal<string | undefined>(undefined);
  protected readonly drawn = computed(() => {
    const [near, { start, end }] = [this.shown(), this.range()];
    const index = this.rowOffsets().indexOf(this.held() ?? '') ?? start;
    const held = this.kept()[index];
    if (!held || (index >= start && index < end)) return near;
    return index < start ? [held, ...near] : [...near, held];
  });
  protected readonly before = computed(() => this.offsets().top(this.range().start));
  protected readonly after = computed(() => this.offsets().total - this.offsets().top(this.range().end));

  /** In pixels from the top of the list. */
  readonly view = computed<View>(() => ({
    top: this.position(),
    bottom: this.position() + this.viewHeight(),
  }));
  /** What can still be scrolled before the list ends where it is oldest. */
  readonly roomToOldest = computed(() =>
    this.growsAt() === 'end' ? this.view().top : this.offsets().total - this.view().bottom,
  );
  readonly atNewest = computed(() => this.place() === 'newest');
  readonly firstVisible = computed(
    () => this.kept()[this.offsets().indexAt(this.position() + this.covered())],
  );

  constructor() {
    const sizes = new ResizeObserver((entries) => this.resized(entries));
    let known = new Set<HTMLElement>();
    inject(DestroyRef).onDestroy(() => {
      known.clear();
      sizes.disconnect();
    });
    effect((onCleanup) => {
      const scroller = this.scroller();
      const follow = () => this.follow();
      scroller.addEventListener('scroll', follow, { passive: true });
      sizes.observe(scroller);
      this.viewHeight.set(scroller.clientHeight);
      onCleanup(() => {
        scroller.removeEventListener('scroll', follow);
        sizes.unobserve(scroller);
      });
    });
    afterRenderEffect(() => {
      this.shown();
      this.position();
      this.measured();
      const items = new Set(this.items());
      for (const item of known) if (!items.has(item)) sizes.unobserve(item);
      const added = [...items].filter((item) => !known.has(item));
      known = items;
      // Rows also come while sizes are being told, when browsers report it as an error to watch more.
      setTimeout(() => {
        for (const item of added) if (known.has(item)) sizes.observe(item);
      });
      // New heights lead to another round, before anything is painted.
      const isChanged = this.keepHeights(added.map((item) => [item, item.getBoundingClientRect().height]));
      if (!isChanged) untracked(() => this.scroll());
    });
  }

  /** Brings a row into the upper part of the view; false when there is none with that key. */
  scrollTo(key: string, offset = -this.viewHeight() / 4): boolean {
    if (this.offsets().indexOf(key) === undefined) return false;
    this.forced = true;
    this.place.set({ key, offset });
    return true;
  }

  scrollToNewest(): void {
    this.forced = true;
    this.place.set('newest');
    // Something else may have grown at the end.
    this.scroll();
  }

  /** Whether one has to scroll up to see the row. */
  isAbove(key: string): boolean {
    const index = this.offsets().indexOf(key);
    return index !== undefined && this.offsets().top(index + 1) < this.view().top;
  }

  /** Where the user reads; nothing at the newest end. */
  get anchor(): Anchor | undefined {
    const place = untracked(this.place);
    return place === 'newest' ? undefined : place;
  }

  isAway(key: string): boolean {
    const drawn = Array.from(this.element.children) as HTMLElement[];
    return this.offsets().indexOf(key) !== undefined && !drawn.some(({ dataset }) => dataset.key === key);
  }

  /** Of the rows that are on the page, those of which enough can be seen. */
  visibleRows(minShare: number): readonly Row[] {
    const offsets = this.offsets();
    const { top, bottom } = this.view();
    const { start } = this.range();
    return this.shown().filter((_, index) => {
      const [from, to] = [offsets.top(start + index), offsets.top(start + index + 1)];
      const seen = Math.min(to, bottom) - Math.max(from, top);
      return seen > 0 && (seen >= minShare * (to - from) || to - from > bottom - top);
    });
  }

  protected hold({ target }: FocusEvent): void {
    this.held.set((target as Element).closest<HTMLElement>('[data-key]')?.dataset.key);
  }

  protected release({ target }: FocusEvent): void {
    // Whoever only looks at another window comes back to it.
    if (document.activeElement !== target) this.held.set(undefined);
  }

  private items(): HTMLElement[] {
    // All but the spaces above and below.
    const items = Array.from(this.element.children).slice(1, -1) as HTMLElement[];
    return items.filter(({ classList }) => !classList.contains('away'));
  }

  private keepHeights(measured: readonly (readonly [HTMLElement, number])[]): boolean {
    let isChanged = false;
    for (const [item, height] of measured) {
      const key = item.dataset.key!;
      if (!height || Math.abs((this.heights.get(key) ?? -1) - height) < 0.01) continue;
      this.heights.set(key, height);
      this.rowOffsets().setHeight(key, height);
      isChanged = true;
    }
    if (isChanged) this.measured.update((count) => count + 1);
    return isChanged;
  }

  /** Something has grown after it was drawn, such as a picture that has arrived. */
  private resized(entries: readonly ResizeObserverEntry[]): void {
    const scroller = this.scroller();
    const items = entries.filter(({ target }) => target !== scroller);
    if (items.length < entries.length) {
      // A hidden list has no height, and keeps its rows until it is shown again.
      this.viewHeight.set(scroller.clientHeight || this.viewHeight());
      this.atEnd = undefined;
    }
    const heights = items.map(
      ({ target, borderBoxSize }) => [target as HTMLElement, borderBoxSize[0]?.blockSize ?? 0] as const,
    );
    if (!this.keepHeights(heights) && items.length === entries.length) return;
    this.changes.detectChanges();
    this.scroll();
  }

  /** How far the list has moved out of the view at the top. */
  private readPosition(): number {
    return this.scroller().getBoundingClientRect().top - this.element.getBoundingClientRect().top;
  }

  /** The user scrolls, or the browser has kept their place. */
  private follow(): void {
    const { scrollTop, clientHeight, scrollHeight } = this.scroller();
    // A hidden list has no place.
    if (!clientHeight) return;
    if (this.aimedAt()) {
      if (Math.abs(this.position() - this.readPosition()) <= 1) return;
      this.aimedAt.set(undefined);
    }
    const atNewest =
      this.growsAt() === 'start' ? scrollTop < nearEnd : scrollTop + clientHeight > scrollHeight - nearEnd;
    // Not the user has left the end, but the end has moved on in the same moment.
    if (!atNewest && this.atNewest() && this.growsAt() === 'end' && !this.hasLeftEnd()) {
      this.scroll();
      return;
    }
    const position = Math.max(0, this.readPosition());
    const [offsets, { start, end }] = [this.offsets(), this.range()];
    this.isMisled =
      position < offsets.top(1) ||
      position + clientHeight <= offsets.top(start) ||
      position >= offsets.top(end);
    this.lastPosition = position;
    this.place.set((!atNewest && anchorAt(offsets, position)) || 'newest');
    if (atNewest) this.rememberEnd();
  }

  /**
   * Browsers tell a moment later that the user has scrolled, and an entry that arrives meanwhile must not undo it. When
   * entries come and go above, either the rows move or, after a while, the place of the scroller; only a user moves both.
   */
  private hasLeftEnd(): boolean {
    const { scrollTop, clientHeight, scrollHeight } = this.scroller();
    if (this.growsAt() === 'start' || scrollTop + clientHeight > scrollHeight - nearEnd) return false;
    return !!this.atEnd && scrollTop < this.atEnd.scrollTop && movedBy(this.atEnd.highest) > 1;
  }

  private rememberEnd(): void {
    const [highest, { scrollTop }] = [this.highest(), this.scroller()];
    this.atEnd = highest && { highest, scrollTop };
  }

  private highest(): Standing | undefined {
    const index = this.offsets().indexAt(this.readPosition());
    const item = this.items()[index - this.range().start];
    return item && { item, top: item.getBoundingClientRect().top };
  }

  private scroll(): void {
    const scroller = this.scroller();
    if (!scroller.clientHeight || !this.kept().length) return;
    if (!this.forced && this.place() === 'newest' && this.hasLeftEnd()) this.follow();
    const isNewest = this.place() === 'newest' && !this.aimedAt();
    // At its very beginning, no browser keeps the place.
    if (!this.atNewest() && !this.forced && !this.isMisled && keepsPlace && scroller.scrollTop > 0) return;
    this.forced = false;
    if (isNewest) {
      const end = this.growsAt() === 'start' ? 0 : scroller.scrollHeight - scroller.clientHeight;
      if (Math.abs(scroller.scrollTop - end) > 1) scroller.scrollTop = end;
      this.rememberEnd();
      return;
    }
    const distance = this.position() - this.readPosition();
    if (Math.abs(distance) <= 1) return;
    const before = scroller.scrollTop;
    scroller.scrollTop += distance;
    if (this.aimedAt()) this.rememberEnd();
    // At an end of the page, nothing tells that the place was not reached.
    else if (scroller.scrollTop === before) this.follow();
  }
}
