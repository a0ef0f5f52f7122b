import { NgComponentOutlet, NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  ElementRef,
  effect,
  Injector,
  inject,
  linkedSignal,
  runInInjectionContext,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { LoginService } from '#api/contract/login';
import type { EntityId } from '#api/messages/envelope';
import { toggled } from '#foundation/contract/helpers';
import { NumberFormatHelper } from '#foundation/format/numbers';
import { AppSearchComponent } from '#ui/frame/shared/app-search';
import { injectAim } from '#ui/widgets/aim';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { onlyFitting } from '#ui/widgets/typed-name';
import { type ListSelectionEvent, mayDo } from '../contract/list-details';
import { ListController } from '../data/list-controller';
import { ErrorDisplayComponent } from '../fields/error-display.component';
import { InlineAppComponent } from '../shared/inline-app.component';
import { OptionsSelectComponent } from '../shared/options-select.component';
import { withCustomColumns, withCustomFields } from '../state/custom-fields';
import { tableColumns } from '../table/columns';
import { type RowChoice, TableComponent } from '../table/table.component';
import { TablePageControlsComponent } from '../table/table-page-controls.component';
import { EntityClasses } from './entity-classes';
import { entityFilterApp, filterSettings } from './filter-app';
import { ListFoldComponent } from './list-fold.component';
import { ListForm } from './list-form';
import { offerNeighbours } from './neighbours';
import { NewEntries } from './new-entries';
import { rowActions } from './row-actions';
import { EntityScreenContext, listTitleKey } from './screen-context';
import { SortButtonComponent } from './sort-button.component';
import { listSource } from './sources';

function createController(): ListController {
  const context = inject(EntityScreenContext);
  const form = inject(ListForm);
  const aim = injectAim();
  // Whoever saves or deletes one sees it at once, wherever the pointer is by then.
  const isAimedAt = () => !!aim() && !form.isSending();
  return new ListController(
    context.settings,
    context.app.searchTerm,
    listSource(context.screen, context),
    isAimedAt,
  );
}

/** All entities of a kind. What is chosen opens beside the list, or goes to the field that asked. */
@Component({
  selector: 'entity-list',
  imports: [
    AppSearchComponent,
    ErrorDisplayComponent,
    InlineAppComponent,
    ListFoldComponent,
    NgComponentOutlet,
    NgTemplateOutlet,
    OptionsSelectComponent,
    TablePageControlsComponent,
    SortButtonComponent,
    TableComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  providers: [ListForm, { provide: ListController, useFactory: createController }, NewEntries],
  host: { '[class.folded]': 'fold()?.folded()' },
  templateUrl: './entity-list.component.html',
  styles: `
    :host { display: grid; grid-template: auto auto minmax(0, 1fr) auto / minmax(0, 1fr); min-height: 0; height: 100%; }
    .pane-head .num { min-width: max-content; }
    c-table { padding: 0 var(--space-2); grid-row: 3; }
    error-display, .empty { grid-row: 3; align-self: start; }
    c-table-page-controls { grid-row: 4; }
    .above:has(> :not(:empty)) { padding: 0 var(--space-2) var(--space-3); }
    .quick { grid-row: 2; padding: var(--space-2) var(--space-4); }
    .pane-head + .quick { padding-top: 0; }
    h3 { min-width: max-content; }
    :host(.folded) > :not(header), :host(.folded) h3 ~ * { display: none; }
    .search { flex: 9 0 7rem; max-width: 12rem; }
    .new { grid-row: 2; }
    .loading { grid-row: 3; align-content: start; padding: var(--space-4); --gap: var(--space-5); }
    inline-app { display: block; }
  `,
})
export class EntityListComponent {
  protected readonly context = inject(EntityScreenContext);
  protected readonly app = this.context.app;
  /** Elsewhere the frame says what is shown, and offers the same. */
  protected readonly ownHeader = computed(
    () => this.app.area() === 'Center' && !this.app.viewPortInfo().small,
  );
  protected readonly screen = this.context.screen;
  readonly form = inject(ListForm);
  protected readonly controller = inject(ListController);
  protected readonly newEntries = inject(NewEntries);
  protected readonly title: string;
  private readonly quickChoice = computed(() =>
    this.quickOptions.find(({ value }) => value === this.quickValues()[0]),
  );
  /** Names what the quick filter leaves, where that has a name of its own. */
  protected readonly heading = computed(() => this.quickChoice()?.titleKey ?? this.title);

  /** Whoever writes in a row keeps it, also when somebody deletes it or it belongs to another page by now. */
  protected readonly rows = linkedSignal<readonly object[], readonly object[]>({
    source: this.controller.rows,
    computation: (rows, previous) => {
      const openId = this.form.openId();
      const isOpen = (row: object) => this.getRowId(row) === openId;
      const at = previous?.value.findIndex(isOpen) ?? -1;
      const open = openId !== undefined && !rows.some(isOpen) ? previous?.value[at] : undefined;
      return open && this.form.appInPlace()?.notificationInfo().edited ? rows.toSpliced(at, 0, open) : rows;
    },
  });
  protected readonly total = computed(() =>
    NumberFormatHelper.format(this.controller.result()?.totalResults),
  );
  protected readonly getRowId = (row: object) => this.controller.getRowId(row);
  protected readonly isDisabled = (row: object) => {
    const security = this.app.appSettings().onlyWritable && this.controller.result()?.security;
    return !!security && !security.getAccessRightsFor(this.getRowId(row)).includes('Write');
  };
  protected readonly columns = computed(() => {
    // Names of other entities come along with the rows.
    const { customFieldsOf, list: rows = [] } = this.controller.result() ?? {};
    const [first] = rows;
    const filter = this.context.filter();
    const added = new Set(rows.flatMap((row) => customFieldsOf?.(this.getRowId(row)) ?? []));
    const fields = withCustomFields(this.screen.fields, [[...added]]);
    const columns = [
      ...withCustomColumns(this.screen.columns, fields),
      ...((first && this.screen.moreColumns?.(first)) ?? []),
    ].filter((column) => typeof column === 'string' || (column.visible?.(filter) ?? true));
    return tableColumns(columns, fields, this.context.words, this.context.hasRight, rows);
  });

  /** Within a form there is little room, but a table of two short columns fits. */
  protected readonly cardsBelow = computed(() =>
    this.app.inlineApp ? 120 * this.columns().filter(({ onlyInTable }) => !onlyInTable).length : 420,
  );

  private readonly injector = inject(Injector);
  private readonly classes = new EntityClasses(this.screen);
  protected readonly actionsOf = (row: object) => {
    const { rowActions: own } = this.screen;
    const result = this.controller.result();
    if (own)
      return result && mayDo('Write', result.security, this.getRowId(row))
        ? runInInjectionContext(this.injector, () => own(row))
        : [];
    const security = this.context.mayUpdate && !this.context.isLookup && result?.security;
    const entity = this.classes.entityIn(row);
    const open = (selection: ListSelectionEvent) => void this.form.open(selection);
    // What an app of its own makes is more than a form could copy.
    const copied = this.screen.createWith ? [] : this.newEntries.classNames();
    return security ? rowActions(entity, security, copied, open, this.context.isDeletable) : [];
  };
  protected readonly fold = viewChild(ListFoldComponent);
  private readonly table = viewChild(TableComponent);
  private readonly addition = viewChild<ElementRef<HTMLElement>>('addition');
  /** Enter was pressed before there was an answer to this. */
  private readonly hurries = signal<string | undefined>(undefined);

  constructor() {
    const { entityName, iconCssClass, titleKey } = this.screen;
    // Whoever comes back to a part of a list sees why it is one.
    if (this.app.searchTerm()) this.app.searchActive.set(true);
    this.title = titleKey ?? listTitleKey(entityName);
    if (!this.context.isLookup)
      effect(() =>
        this.app.setTitle(this.heading(), undefined, this.quickChoice()?.iconCssClass ?? iconCssClass),
      );
    if (this.context.isLookup) {
      // In a small window the list has all the room there is.
      if (this.app.viewPortInfo().small) this.controller.change({ pageSize: 30 });
      effect(() => {
        if (this.controller.result() || this.controller.error()) untracked(() => this.fitPopup());
      });
    }
    effect(() => {
      const [hurries, term] = [this.hurries(), this.app.searchTerm()];
      if (hurries === undefined || (hurries === term && this.controller.queryPending())) return;
      this.hurries.set(undefined);
      if (hurries === term) untracked(() => this.chooseFound());
    });
    // Whatever a list stands in has chosen for it already.
    if (this.filters().fields.length && (!this.app.inlineApp || this.screen.filtersInForms))
      this.app.setMenuInfo(entityFilterApp, this.filters, { icon: 'Filter' });
    if (this.context.standsAlone) offerNeighbours(this.context);
    effect(() => {
      this.app.setTitleFunctions({
        supportsSearch: true,
        queryPending: this.controller.queryPending,
        results: computed(() => this.table()?.results()),
        searchKeyboardEvent: (event) => this.searchKey(event),
        create: this.newEntries.isOffered() ? () => void this.newEntries.create() : undefined,
      });
    });
  }

  /** Below a field there is no frame that offers the filter. */
  protected readonly filtersBelow = computed(
    () => this.context.isLookup && !!this.app.menuInfo() && !this.app.viewPortInfo().small,
  );
  protected readonly hasPageControls = computed(() => {
    const { totalResults } = this.controller.result() ?? {};
    const isLong = this.context.standsAlone || this.controller.pageCount() > 1;
    return this.filtersBelow() || (!!totalResults && (isLong || this.newEntries.isOfferedBelow()));
  });

  /** A list to choose from is as high as what there is. */
  private fitPopup(): void {
    const { length } = this.controller.rows();
    const controls = this.hasPageControls() ? 49 : 0;
    const height = this.controller.error() ? 112 : (length || 2) * 48 + controls + 8;
    const wishes = {
      sizes: [{ width: 340, height }],
      disableScroll: true,
      forcePopupFullscreen: true,
      preventAppFocus: true,
    };
    this.app.setLayoutingPreferences(wishes);
  }

  scrollElement(): ElementRef<HTMLElement> | undefined {
    return this.table()?.host;
  }

  protected choose({ row, adds }: RowChoice<object>): void {
    const id = this.getRowId(row);
    if (id === undefined || this.isDisabled(row)) return;
    if (this.context.isLookup) this.context.onChoose.trigger([id]);
    else if (this.form.isEditedInPlace) void this.form.toggle(id);
    else if (!adds || this.screen.singleSelection) this.form.select([id]);
    else this.form.select(toggled(this.form.selectedIds(), id));
  }

  /** What is selected on other pages stays so. */
  protected selectPage(selected: boolean): void {
    const rowIds = this.controller.rows().flatMap((row) => this.getRowId(row) ?? []);
    const others = this.form.selectedIds().filter((id) => !rowIds.includes(id));
    this.form.select(selected ? [...others, ...rowIds] : others);
  }

  private readonly ownPersonId = inject(LoginService).user.value?.userPersonId;
  protected readonly quickOptions = (this.screen.quickFilter?.options ?? [])
    .filter(({ right }) => !right || this.context.hasRight(right))
    .map((option) => (option.isOwnPerson ? { ...option, value: this.ownPersonId } : option));
  protected readonly quickValues = computed(() => {
    const filter = this.context.filter() as Readonly<Record<string, unknown>>;
    return [filter[this.screen.quickFilter?.name ?? '']];
  });

  protected readonly filters = filterSettings(this.context);
  /** Filters that came with the list are not the user's to take away. */
  protected readonly isFiltered = computed(
    () => this.filters().filtered && (this.context.standsAlone || !!this.screen.filtersInForms),
  );
  /** Whose entries a field offers, as what is missing may stand elsewhere. */
  protected readonly owner = computed(() => {
    if (!this.context.isLookup) return undefined;
    const { companyId, companyIds, tenantId } = this.context.filter() as {
      readonly companyId?: EntityId;
      readonly companyIds?: readonly EntityId[];
      readonly tenantId?: EntityId;
    };
    const { displays } = this.context.words;
    const company = displays?.get('Company', companyIds?.[0] ?? companyId);
    return (company ?? displays?.get('Tenant', tenantId))?.fullDisplay;
  });
  protected readonly nothing = computed(() => {
    if (this.app.searchTerm()) return this.owner() ? 'list.nothingFoundAt' : 'list.nothingFound';
    return this.isFiltered() ? 'list.nothingLeft' : 'generic.nothing-found-to-display';
  });
  protected showUnfiltered(): void {
    this.context.setFilter(this.filters().unfiltered);
  }

  protected setQuickFilter(value: unknown): void {
    const { name = '' } = this.screen.quickFilter ?? {};
    this.context.setFilter({ ...this.context.filter(), [name]: value });
  }

  /** Nobody has chosen yet what was only looked at. */
  protected async toggleMultiselect(): Promise<void> {
    const multiselect = !this.context.settings().multiselect;
    if (!multiselect || (await this.form.close())) this.controller.change({ multiselect });
  }

  private searchKey(event: KeyboardEvent): void {
    const term = this.app.searchTerm();
    if (event.key === 'Enter' && term && this.controller.queryPending()) this.hurries.set(term);
    else if (event.key === 'Enter' && this.controller.focusedRow()) this.chooseFound();
    // Where nothing is found, the button for a new one comes next.
    else if (event.key === 'ArrowDown' && this.addition()) this.addition()?.nativeElement.focus();
    else if (!this.controller.pressKey(event.key)) return;
    event.preventDefault();
    event.stopPropagation();
  }

  /** What the keyboard would choose. */
  reached(): EntityId | undefined {
    const row = this.controller.focusedRow();
    return row && !this.isDisabled(row) ? this.getRowId(row) : undefined;
  }

  /**
   * What the keyboard would choose, if nothing else can be meant. Servers also find what only has to do with something of
   * that name.
   */
  onlyFound(): EntityId | undefined {
    const { list = [], totalResults } = this.controller.result() ?? {};
    const reached = this.reached();
    if (totalResults === 1 || reached === undefined) return reached;
    const term = this.app.searchTerm();
    const { displays } = this.context.words;
    // What has no name that is known may have this one.
    const nameOf = (row: object) =>
      displays?.get(this.screen.entityName, this.getRowId(row))?.fullDisplay ?? term;
    const only = totalResults === list.length && onlyFitting(list, term, (row) => [nameOf(row)]);
    return only && this.getRowId(only) === reached ? reached : undefined;
  }

  private chooseFound(): void {
    const row = this.controller.focusedRow();
    if (!row) return;
    // The search field may go when the form takes its room.
    if (!this.context.isLookup) this.table()?.focusRow(this.controller.rows().indexOf(row));
    this.choose({ row, adds: false });
  }
}
