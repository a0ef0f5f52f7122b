import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  effect,
  inject,
  input,
  output,
  type Signal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import type { EntityId } from '#api/messages/envelope';
import { PlatformInfo } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { PendingInput } from '#ui/widgets/pending-input';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { TypedName } from '#ui/widgets/typed-name';
import type { LookupApp } from '../contract/list-details';
import type { ValidationErrors } from '../contract/validation';

const log = getLogger('EntitySearch');

/** A form says at the field that what is typed there is no choice. */
export function refuseUnclear(
  search: Signal<EntitySearchComponent | undefined>,
  refuse: (errors: ValidationErrors | undefined) => void,
): void {
  const isUnclear = computed(() => !!search()?.name.isUnclear());
  effect(() => {
    const errors = isUnclear() ? { notChosen: true } : undefined;
    untracked(() => refuse(errors));
  });
}

/** Finds an entity as people type: the list below the field is that entity's own, and follows the keys. */
@Component({
  selector: 'entity-search',
  imports: [TooltipDirective, TranslatePipe],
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
      [attr.aria-invalid]="invalid() || name.isUnclear() || null"
      [attr.aria-busy]="name.isAsking() || null"
      (input)="search(input.value)"
      (mouseup)="name.keepSelection($event)"
      (click)="open()"
      (blur)="leave($event)"
      (keydown)="press($event)"
    />
    <span class="end" (pointerdown)="$event.preventDefault()">
      @if (name.isAsking()) { <span class="spinner" aria-hidden="true"></span> }
      @if (!disabled() && (name.text() || removable())) {
        <button
          class="btn btn-icon btn-quiet btn-s"
          type="button"
          tabindex="-1"
          [text-tooltip]="(name.text() ? 'generic.search.clear' : 'lookupedit.remove') | translate"
          (click)="clear()"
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
export class EntitySearchComponent {
  readonly className = input.required<string>();
  readonly lookupFilter = input<object>();
  readonly onlyWritable = input<boolean>();
  readonly fieldId = input<string>();
  /** What is chosen, as long as nobody searches. */
  readonly text = input('');
  readonly placeholder = input('');
  readonly disabled = input(false);
  readonly invalid = input(false);
  /** There may be no choice: whoever empties the field takes it back. */
  readonly removable = input(false);
  readonly chosen = output<readonly EntityId[]>();

  protected readonly list = signal<AppRef | undefined>(undefined);
  protected readonly results = computed(() => this.list()?.titleFunctions().results?.());
  private opening = false;
  /** The keyboard may have gone on before the list is there. */
  private wanted = false;
  private readonly pending = inject(PendingInput);
  private readonly keyboard = inject(WindowKeyboard, { optional: true });
  readonly name: TypedName = new TypedName({
    isAnswered: (name) => {
      const list = this.list();
      return !!list && list.searchTerm() === name && !list.titleFunctions().queryPending?.();
    },
    find: (byEnter) => {
      const found = this.list()?.instance as LookupApp | undefined;
      const id = byEnter ? found?.reached() : found?.onlyFound();
      return id === undefined ? undefined : () => this.choose(id);
    },
    hurry: () => {
      // Unless what is to be chosen is being made.
      if (!this.list()?.holdsInput()) this.goOn();
    },
    askAgain: () => {
      // In front of whatever has covered it.
      this.list()?.close();
      this.keyboard?.offer(this.field().nativeElement);
      if (this.hasKeyboard()) void this.open();
    },
  });
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef);
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('input');
  private readonly app = inject(AppRef, { optional: true });
  private readonly layout = inject(LayoutManager, { optional: true });
  private readonly registry = inject(TypeRegistryService, { optional: true });

  constructor() {
    effect(() => {
      const [list, name] = [this.list(), this.name.searched()];
      untracked(() => list?.searchTerm.set(name));
    });
    effect(() => this.list()?.closeProhibited.set(this.name.isAsking()));
    // Somebody makes what they have not found, to choose it then.
    effect((onCleanup) => {
      if (!this.name.isAsking() && this.list()?.holdsInput())
        onCleanup(this.pending.waitFor(() => this.end()));
    });
    // A list without its field would seem to belong to another one.
    effect((onCleanup) => {
      const list = this.list();
      // In a small window, it lies over the field.
      if (!list || list.viewPortInfo().small || this.name.isAsking()) return;
      const observer = new IntersectionObserver(([seen]) => seen?.isIntersecting || list.close());
      observer.observe(this.field().nativeElement);
      onCleanup(() => observer.disconnect());
    });
    // What was typed is no choice, and the list is in the way of what somebody does now.
    effect(() => {
      if (this.name.isUnclear() && untracked(() => !this.hasKeyboard())) this.list()?.close();
    });
    // A binding would leave out a name that was typed in full before it was chosen.
    afterRenderEffect(() => {
      const [field, typed] = [this.field().nativeElement, this.name.text()];
      field.value = typed ?? this.text();
      // What is typed next takes the place of what was chosen.
      if (typed === undefined && this.hasKeyboard()) field.select();
    });
    inject(DestroyRef).onDestroy(() => this.end());
  }

  protected async open(): Promise<void> {
    this.wanted = true;
    const field = this.field().nativeElement;
    if (this.name.text() === undefined) field.select();
    const lookup = this.registry?.getEntity(this.className())?.lookup?.();
    const owner = this.app ?? this.layout?.getAppRefFromElement(this.host);
    if (!lookup || !owner || this.list() || this.opening || this.disabled()) {
      if (!lookup) log.w(`There is no list to choose a ${this.className()} from`)();
      return;
    }
    const given = lookup.settings as { readonly filter?: object } | undefined;
    const filter = { ...given?.filter, ...this.lookupFilter() };
    const settings = { ...given, filter, onlyWritable: this.onlyWritable() };
    this.opening = true;
    const id = `lookup-${this.fieldId()}`;
    const list = await owner.openAssociatePopup(this.host, id, lookup.type, settings);
    this.opening = false;
    if (!this.wanted) list?.close();
    if (!list) this.name.giveUp();
    if (!list || !this.wanted) return;
    list.searchTerm.set(this.name.searched());
    list.closeProhibited.set(this.name.isAsking());
    this.list.set(list);
    (list.instance as LookupApp).onChoose?.on((ids) => {
      this.chosen.emit(ids);
      this.end();
      // What has been made for the field leads back to it.
      this.field().nativeElement.focus();
    });
    list.onClose(() => {
      this.list.set(undefined);
      if (list.viewPortInfo().small) this.name.giveUp();
      else this.name.refuse();
    });
    if (list.viewPortInfo().small) {
      // The list covers the field, and has one of its own.
      list.searchActive.set(true);
      if (PlatformInfo.isTouch()) this.keyboard?.release();
    } else if (!this.name.isAsking()) this.keyboard?.offer(field);
  }

  protected search(text: string): void {
    this.name.type(text);
    if (!text && this.removable()) this.chosen.emit([]);
    void this.open();
  }

  /** First what is being searched for, which leaves the choice as it is. */
  protected clear(): void {
    if (!this.name.text()) this.chosen.emit([]);
    else {
      this.name.giveUp();
      void this.open();
    }
    this.keyboard?.offer(this.field().nativeElement);
  }

  protected press(event: KeyboardEvent): void {
    const { key } = event;
    const list = this.list();
    if (key === 'Escape' && (list || this.opening || this.name.text() !== undefined)) {
      event.stopPropagation();
      this.end();
    } else if (key === 'Enter' && this.name.text()?.trim()) {
      event.preventDefault();
      this.name.goOn(true);
      if (this.name.isAsking()) {
        // The next letters take the place of these.
        this.field().nativeElement.select();
        void this.open();
      } else this.close();
    } else if (!list) {
      if (!['ArrowDown', 'ArrowUp', 'Enter'].includes(key)) return;
      event.preventDefault();
      void this.open();
    } else if (key === 'Tab') this.goOn();
    else {
      list.titleFunctions().searchKeyboardEvent?.(event);
      if (key !== 'Enter' || event.defaultPrevented) return;
      // Nothing was found that could be meant, which is no reason to save the form.
      event.preventDefault();
      this.end();
    }
  }

  /** Whoever looks into another window comes back, and the list belongs to the field. */
  protected leave({ relatedTarget }: FocusEvent): void {
    const list = this.list();
    const element = list?.elementRef.nativeElement;
    const isInList = element?.contains(relatedTarget as Node | null) || element?.matches(':hover');
    if (!this.hasKeyboard() && !isInList && !list?.viewPortInfo().small) this.goOn();
  }

  private goOn(): void {
    this.name.goOn();
    // The answer comes with the list.
    if (this.name.isAsking()) this.list()?.closeProhibited.set(true);
    else this.close();
  }

  private choose(id: EntityId): void {
    this.chosen.emit([id]);
    // Unless the next one is being searched for already.
    if (this.name.text() === undefined) this.close();
  }

  /** The field shows what is chosen. */
  end(): void {
    this.name.giveUp();
    this.close();
  }

  private close(): void {
    this.wanted = false;
    this.list()?.close();
  }

  private hasKeyboard(): boolean {
    return document.activeElement === this.field().nativeElement;
  }
}
