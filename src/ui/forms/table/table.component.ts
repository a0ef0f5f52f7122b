import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { NgComponentOutlet, NgTemplateOutlet } from '@angular/common';
import {
  afterEveryRender,
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  effect,
  Injector,
  inject,
  input,
  model,
  output,
  signal,
  type TemplateRef,
  untracked,
  viewChild,
} from '@angular/core';
import type { EntityId } from '#api/messages/envelope';
import { ArrayHelper } from '#foundation/arrays';
import type { SearchResults } from '#ui/frame/contract/app-title';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { AppRef } from '#ui/frame/contract/layout';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { ContentLink } from '../contract/content-link';
import type { RowAction } from '../contract/entity-screen';
import { EntityDisplayComponent } from '../shared/entity-display.component';
import { arrange, type TableColumn } from './columns';
import { visibleRows } from './visible-rows';

/** What was chosen, and whether it joins or leaves what is selected already. */
export interface RowChoice<Row> {
  readonly row: Row;
  readonly adds: boolean;
}

interface DrawnRow<Row extends object> {
  readonly row: Row;
  readonly id: EntityId | undefined;
  readonly cells: readonly {
    readonly column: TableColumn<Row>;
    readonly value: unknown;
    readonly text: string;
  }[];
}

let count = 0;

/** What a column needs to be read, in pixels. */
const widthOf = ({ width = 104 }: { readonly width?: number }) => width;
/** What a row is called takes more room than what is said about it. */
const nameShare = 1.5;

/**
 * A list as a table, or as plain rows where it is narrow. It is one stop for the Tab key; the arrow keys move inside.
 * Only the rows in view are drawn, so it may have as many as it likes.
 */
@Component({
  selector: 'c-table',
  imports: [
    CdkMenu,
    CdkMenuItem,
    CdkMenuTrigger,
    EntityDisplayComponent,
    NgComponentOutlet,
    NgTemplateOutlet,
    TooltipDirective,
    TranslatePipe,
  ],
  host: { '(scroll)': 'follow()' },
  templateUrl: './table.component.html',
  styleUrl: './table.component.css',
})
export class TableComponent<Row extends object = object> {
  readonly columns = input.required<readonly TableColumn<Row>[]>();
  readonly rows = input.required<readonly Row[]>();
  readonly getRowId = input.required<(row: Row) => EntityId | undefined>();
  readonly name = input('');
  readonly selectedIds = input<readonly EntityId[]>([]);
  readonly multiselect = input(false, { transform: booleanAttribute });
  readonly isDisabled = input<(row: Row) => boolean>(() => false);
  readonly orderField = input<string>();
  readonly orderDescending = input(false);
  /** Up to this width, in pixels, the rows are not divided into columns. */
  readonly cardsLayoutThreshold = input(420);

  protected readonly id = `table-${count++}`;
  /** What the keyboard has reached, also from a search field. */
  readonly results = computed((): SearchResults => {
    const index = this.focusIndex();
    return { id: this.id, reachedId: index === undefined ? undefined : `${this.id}-${index}` };
  });
  protected readonly contentLink = inject(ContentLink, { optional: true });
  private readonly app = inject(AppRef, { optional: true });
  private readonly keyboard = inject(WindowKeyboard, { optional: true });
  /** A finger that is meant for the row would open something else. */
  protected readonly isSmall = computed(() => !!this.app?.viewPortInfo().small);
  readonly focusIndex = model<number>();
  readonly actionsOf = input<(row: Row) => readonly RowAction[]>(() => []);
  /** Stands below the row of this id. */
  readonly openId = input<EntityId>();
  readonly openTemplate = input<TemplateRef<unknown>>();

  readonly choose = output<RowChoice<Row>>();
  readonly orderBy = output<string>();
  readonly selectAll = output<boolean>();

  /** Hidden by the user, with the middle mouse button. */
  protected readonly hidden = signal<ReadonlySet<string>>(new Set());
  /** As the user has arranged them. */
  private readonly arranged = signal<readonly string[]>([]);
  /** The names of all columns, those included that have no room at the moment. */
  private readonly order = computed(() =>
    arrange(
      this.columns().map(({ id }) => id),
      this.arranged(),
    ),
  );
  protected readonly ordered = computed(() => {
    const place = ({ id }: TableColumn<Row>) => this.order().indexOf(id);
    return [...this.fitting()].sort((a, b) => place(a) - place(b));
  });
  protected dragged?: string;
  /** Where the mouse is. */
  protected readonly pointed = signal<{ readonly row?: number; readonly column?: string } | undefined>(
    undefined,
  );
  protected readonly scrollTop = signal(0);
  readonly host = inject<ElementRef<HTMLElement>>(ElementRef);
  protected readonly element = this.host.nativeElement;
  private readonly size = signal({ width: 1000, height: 800 });
  private readonly body = viewChild<ElementRef<HTMLElement>>('body');

  /** Where there is no room for all columns, the last of the less important ones are left out. */
  private readonly fitting = computed(() => {
    const columns = this.columns();
    const [first] = columns;
    const forName = first && !first.width ? (nameShare - 1) * widthOf(first) : 0;
    let excess = columns.reduce((sum, column) => sum + widthOf(column), forName - this.size().width);
    const isLeftOut = (column: TableColumn<Row>) => {
      const leaves = !!column.onlyInTable && excess > 0;
      if (leaves) excess -= widthOf(column);
      return leaves;
    };
    return columns
      .toReversed()
      .filter((column) => !isLeftOut(column))
      .toReversed();
  });
  protected readonly nameWidth = computed(() => {
    const [first, ...others] = this.ordered();
    if (!first || first.width || first.alignRight) return first?.width;
    const fixed = others.reduce((sum, { width = 0 }) => sum + width, 0);
    const flexible = others.filter(({ width }) => !width).length;
    return ((this.size().width - fixed) * nameShare) / (flexible + nameShare);
  });
  protected readonly cardLayout = computed(() => this.size().width <= this.cardsLayoutThreshold());
  private readonly rowHeight = computed(() => (this.cardLayout() ? 48 : 40));
  protected readonly cellCount = computed(
    () => (this.cardLayout() ? 1 : this.ordered().length) + Number(this.multiselect()),
  );
  protected readonly view = computed(() =>
    visibleRows(this.rows().length, this.rowHeight(), this.scrollTop(), this.size().height),
  );
  /** Texts are made once for each row, however often it scrolls by. */
  private readonly known = computed(() => {
    const [columns, getRowId] = [this.ordered(), this.getRowId()];
    const entries = new WeakMap<Row, DrawnRow<Row>>();
    return (row: Row): DrawnRow<Row> => {
      const entry = entries.get(row) ?? {
        row,
        id: getRowId(row),
        cells: columns.map((column) => ({ column, value: column.value(row), text: column.text(row) })),
      };
      entries.set(row, entry);
      return entry;
    };
  });
  protected readonly drawn = computed(() =>
    this.rows().slice(this.view().start, this.view().end).map(this.known()),
  );
  private readonly selected = computed(() => new Set(this.selectedIds()));
  protected readonly isAllSelected = computed(
    () => this.rows().length > 0 && this.rows().every((row) => this.isSelected(this.getRowId()(row))),
  );

  constructor() {
    const observer = new ResizeObserver(([entry]) => {
      if (entry?.contentRect.height) this.size.set(entry.contentRect);
    });
    observer.observe(this.element);
    inject(DestroyRef).onDestroy(() => observer.disconnect());
    const injector = inject(Injector);
    // The keyboard stays in the list when its row goes.
    effect(() => {
      const last = this.rows().length - 1;
      const hadFocus = this.body()?.nativeElement.contains(document.activeElement);
      if (!hadFocus || last < 0) return;
      const keep = () => {
        if (this.keyboard?.isFree()) this.focusRow(Math.min(untracked(this.focusIndex) ?? 0, last));
      };
      afterNextRender({ read: keep }, { injector });
    });
    // Whatever a cell draws, and whenever.
    afterEveryRender({ write: () => this.keepOneStop() });
  }

  /** Of all that can be used in the rows, the Tab key reaches what stands in the one that has the keyboard. */
  private keepOneStop(): void {
    const reached = `${(this.focusIndex() ?? 0) + 2}`;
    for (const row of this.body()?.nativeElement.querySelectorAll(':scope > [aria-rowindex]') ?? []) {
      const tabIndex = row.getAttribute('aria-rowindex') === reached ? 0 : -1;
      for (const control of row.querySelectorAll<HTMLElement>('a, button, input:not(.check)'))
        if (control.tabIndex !== tabIndex) control.tabIndex = tabIndex;
    }
  }

  protected isSelected(id: EntityId | undefined): boolean {
    return id !== undefined && this.selected().has(id);
  }

  /** What a row says where it is drawn without columns. */
  protected summaryOf({ cells }: DrawnRow<Row>): readonly [name: string, details: string] {
    const [name = '', ...details] = cells
      .filter(({ column, text, value }) => !column.onlyInTable && (column.isFlag ? value : text))
      .map(({ column, text }, index) => {
        if (column.isFlag) return column.label;
        return index && column.needsLabel ? `${column.label}: ${text}` : text;
      });
    return [name, details.join(' · ')];
  }

  protected idsOf(value: unknown): readonly EntityId[] {
    if (value === undefined || value === null) return [];
    return typeof value === 'object' ? [...(value as Iterable<EntityId>)] : [value as EntityId];
  }

  protected click(row: Row, event: MouseEvent): void {
    if (this.isDisabled()(row)) return;
    this.choose.emit({ row, adds: this.multiselect() || event.ctrlKey || event.metaKey });
  }

  protected toggleColumn({ id }: TableColumn<Row>): void {
    const hidden = new Set(this.hidden());
    if (!hidden.delete(id)) hidden.add(id);
    this.hidden.set(hidden);
  }

  /** Puts the dragged column in the place of the one below it. */
  protected dropOn({ id }: TableColumn<Row>): void {
    const ids = [...this.order()];
    const [from, to] = [ids.indexOf(this.dragged ?? ''), ids.indexOf(id)];
    this.dragged = undefined;
    this.arranged.set(ArrayHelper.move(ids, from, to - from));
  }

  protected press(event: KeyboardEvent): void {
    // Whatever stands in a row has keys of its own.
    if (!(event.target as HTMLElement).matches('tr')) return;
    const last = this.rows().length - 1;
    const at = this.focusIndex() ?? -1;
    const page = Math.max(1, Math.floor(this.element.clientHeight / this.rowHeight()) - 2);
    const targets: Readonly<Record<string, number>> = {
      ArrowDown: at + 1,
      ArrowUp: at - 1,
      PageDown: at + page,
      PageUp: at - page,
      Home: 0,
      End: last,
    };
    const target = targets[event.key];
    const row = this.rows()[at];
    if (target !== undefined) this.focusRow(Math.max(0, Math.min(target, last)));
    else if (row && event.key === 'Enter') this.choose.emit({ row, adds: false });
    else if (row && event.key === ' ') this.choose.emit({ row, adds: true });
    else return;
    event.preventDefault();
  }

  protected follow(): void {
    this.scrollTop.set(Math.max(0, this.element.scrollTop - this.tableTop()));
  }

  /** What stands above the table scrolls with it. */
  private tableTop(): number {
    const table = this.body()?.nativeElement.parentElement;
    return table ? table.offsetTop - this.element.offsetTop : 0;
  }

  /** Moves the keyboard there. */
  focusRow(index: number): void {
    this.focusIndex.set(index);
    const rowHeight = this.rowHeight();
    const { scrollTop, clientHeight } = this.element;
    const top = this.tableTop() + index * rowHeight;
    if (top < scrollTop) this.element.scrollTop = top;
    else if (top + 2 * rowHeight > scrollTop + clientHeight)
      this.element.scrollTop = top + 2 * rowHeight - clientHeight;
    this.follow();
    // Drawn by then, wherever it was.
    requestAnimationFrame(() =>
      this.body()
        ?.nativeElement.querySelector<HTMLElement>(`[aria-rowindex="${index + 2}"]`)
        ?.focus({ preventScroll: true }),
    );
  }
}
