import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  effect,
  inject,
  input,
  type OnDestroy,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import type { EntityId } from '#api/messages/envelope';
import { getLogger } from '#foundation/contract/logging';
import { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { PendingInput } from '#ui/widgets/pending-input';
import { TranslatePipe } from '#ui/widgets/translate';
import type { LookupApp } from '../contract/list-details';

const log = getLogger('EntitySearch');

interface KeptEnter {
  readonly event: KeyboardEvent;
  readonly done: (isDone: boolean) => void;
}

/** Finds an entity as people type: the list below the field is that entity's own, and follows the keys. */
@Component({
  selector: 'entity-search',
  imports: [TranslatePipe],
  host: { class: 'select' },
  template: `
    <input
      #input
      class="input"
      role="combobox"
      autocomplete="off"
      aria-haspopup="grid"
      [id]="fieldId()"
      [placeholder]="placeholder()"
      [disabled]="disabled()"
      [attr.aria-expanded]="!!list()"
      [attr.aria-controls]="results()?.id"
      [attr.aria-activedescendant]="results()?.reachedId"
      [attr.aria-invalid]="invalid() || null"
      [attr.aria-busy]="!!enter() || null"
      (input)="search(input.value)"
      (click)="open()"
      (blur)="leave()"
      (keydown)="press($event)"
    />
    <span class="end" (pointerdown)="$event.preventDefault()">
      @if (enter()) { <span class="spinner" aria-hidden="true"></span> }
      @if (typed()) {
        <button
          class="btn btn-icon btn-quiet btn-s"
          type="button"
          tabindex="-1"
          [attr.aria-label]="'generic.search.clear' | translate"
          (click)="search(''); input.focus()"
        >
          <i class="icon icon-s icon-close" aria-hidden="true"></i>
        </button>
      }
      <button
        class="btn btn-icon btn-quiet btn-s"
        type="button"
        tabindex="-1"
        aria-hidden="true"
        [disabled]="disabled()"
        (click)="list() ? end() : open()"
      >
        <i class="icon icon-s icon-chevron-down" [style.rotate]="list() ? '180deg' : null"></i>
      </button>
    </span>
  `,
  styles: `
    .end { position: absolute; inset-block: 0; inset-inline-end: 0.125rem; display: flex; align-items: center; }
    .input:has(+ .end > :nth-child(2)) { padding-inline-end: 3.5rem; }
  `,
})
export class EntitySearchComponent implements OnDestroy {
  readonly className = input.required<string>();
  readonly lookupFilter = input<object>();
  readonly onlyWritable = input<boolean>();
  readonly fieldId = input<string>();
  /** What is chosen, as long as nobody searches. */
  readonly text = input('');
  readonly placeholder = input('');
  readonly disabled = input(false);
  readonly invalid = input(false);
  readonly chosen = output<readonly EntityId[]>();

  protected readonly typed = signal<string | undefined>(undefined);
  protected readonly list = signal<AppRef | undefined>(undefined);
  protected readonly results = computed(() => this.list()?.titleFunctions().results?.());
  private opening = false;
  /** The keyboard may have gone on before the list is there. */
  private wanted = false;
  private readonly pending = inject(PendingInput);
  /** Pressed before the list had an answer to what was typed. It counts as soon as there is one. */
  protected readonly enter = signal<KeptEnter | undefined>(undefined);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef);
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('input');
  private readonly app = inject(AppRef, { optional: true });
  private readonly layout = inject(LayoutManager, { optional: true });
  private readonly registry = inject(TypeRegistryService, { optional: true });

  constructor() {
    effect(() => {
      const [list, enter] = [this.list(), this.enter()];
      const { queryPending, searchKeyboardEvent } = list?.titleFunctions() ?? {};
      if (!list || !enter || !searchKeyboardEvent || queryPending?.()) return;
      untracked(() => {
        searchKeyboardEvent(enter.event);
        if (this.enter()) this.findNothing();
      });
    });
    // Somebody makes what they have not found, to choose it then.
    effect((onCleanup) => {
      if (!this.enter() && this.list()?.holdsInput()) onCleanup(this.pending.waitFor(() => this.end()));
    });
    // A binding would leave out a name that was typed in full before it was chosen.
    afterRenderEffect(() => {
      const [field, typed] = [this.field().nativeElement, this.typed()];
      field.value = typed ?? this.text();
      // What is typed next takes the place of what was chosen.
      if (typed === undefined && document.activeElement === field) field.select();
    });
  }

  ngOnDestroy(): void {
    this.end();
  }

  protected async open(): Promise<void> {
    this.wanted = true;
    const lookup = this.registry?.getEntity(this.className())?.lookup?.();
    const owner = this.app ?? this.layout?.getAppRefFromElement(this.host);
    if (!lookup || !owner || this.list() || this.opening || this.disabled()) {
      if (!lookup) log.w(`There is no list to choose a ${this.className()} from`)();
      return;
    }
    const given = lookup.settings as { readonly filter?: object } | undefined;
    const filter = { ...given?.filter, ...this.lookupFilter() };
    const settings = { ...given, filter, onlyWritable: this.onlyWritable() };
    const field = this.field().nativeElement;
    if (this.typed() === undefined) field.select();
    this.opening = true;
    const id = `lookup-${this.fieldId()}`;
    const list = await owner.openAssociatePopup(this.host, id, lookup.type, settings);
    this.opening = false;
    if (!this.wanted) list?.close();
    if (!list) this.forgetEnter();
    if (!list || !this.wanted) return;
    this.list.set(list);
    list.closeProhibited.set(!!this.enter());
    list.searchTerm.set(this.typed() ?? '');
    (list.instance as LookupApp).onChoose?.on((ids) => this.choose(ids));
    list.onClose(() => {
      this.list.set(undefined);
      this.end();
    });
    if (list.viewPortInfo().small) {
      // The list covers the field, and has one of its own.
      list.searchActive.set(true);
      field.blur();
    } else if (!this.isLeft()) field.focus();
  }

  protected search(text: string): void {
    this.typed.set(text);
    this.forgetEnter();
    this.list()?.searchTerm.set(text);
    void this.open();
  }

  protected press(event: KeyboardEvent): void {
    const { key } = event;
    const list = this.list();
    if (this.opening && key === 'Escape') {
      event.stopPropagation();
      this.end();
    } else if (!list) {
      if (!['ArrowDown', 'ArrowUp', 'Enter'].includes(key)) return;
      event.preventDefault();
      if (this.opening && key === 'Enter' && this.typed()) this.keepEnter(event);
      void this.open();
    } else if (key === 'Escape') {
      event.stopPropagation();
      this.end();
    } else if (key === 'Tab') this.leave(true);
    else if (key === 'Enter' && list.titleFunctions().queryPending?.()) {
      event.preventDefault();
      this.keepEnter(event);
    } else {
      list.titleFunctions().searchKeyboardEvent?.(event);
      if (key !== 'Enter' || event.defaultPrevented) return;
      // Nothing was found that could be meant, which is no reason to save the form.
      event.preventDefault();
      this.end();
    }
  }

  /** A click into the list comes right after the keyboard has left. */
  protected leave(byKey = false): void {
    if (!this.enter() && (byKey || !this.list())) this.end();
  }

  private choose(ids: readonly EntityId[]): void {
    const isLeft = this.isLeft();
    this.chosen.emit(ids);
    this.forgetEnter(true);
    this.end();
    // What has been made for the field leads back to it.
    if (!isLeft) this.field().nativeElement.focus();
  }

  /** Whatever closes the list, the field shows what is chosen. */
  protected end(): void {
    this.wanted = false;
    this.forgetEnter();
    this.typed.set(undefined);
    this.list()?.close();
  }

  private keepEnter(event: KeyboardEvent): void {
    if (this.enter()) return;
    this.enter.set({ event, done: this.pending.waitFor(() => this.end()) });
    this.list()?.closeProhibited.set(true);
  }

  private forgetEnter(isDone = false): void {
    const enter = untracked(this.enter);
    this.enter.set(undefined);
    enter?.done(isDone);
    if (enter) this.list()?.closeProhibited.set(false);
  }

  /** The list says so to whoever is still there, or has asked to save this. */
  private findNothing(): void {
    const isAwaited = this.pending.isAwaited();
    if (this.isLeft() && !isAwaited) {
      this.end();
      return;
    }
    this.forgetEnter();
    if (isAwaited) this.field().nativeElement.focus();
  }

  /** Since Enter, somebody has gone on to another field. */
  private isLeft(): boolean {
    const { activeElement } = document;
    const places = [this.host.nativeElement, this.list()?.elementRef.nativeElement];
    const isHere = activeElement === document.body || places.some((place) => place?.contains(activeElement));
    return !!this.enter() && !isHere;
  }
}
