import {
  afterRenderEffect,
  Component,
  ElementRef,
  effect,
  inject,
  input,
  type OnDestroy,
  output,
  signal,
  viewChild,
} from '@angular/core';
import type { EntityId } from '#api/messages/envelope';
import { getLogger } from '#foundation/contract/logging';
import { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import type { LookupApp } from '../contract/list-details';
import { FormStateDirective } from './form-state.directive';

const log = getLogger('EntitySearch');

/** Finds an entity as people type: the list below the field is that entity's own, and follows the keys. */
@Component({
  selector: 'entity-search',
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
      [attr.aria-invalid]="invalid() || null"
      (input)="search(input.value)"
      (click)="open()"
      (blur)="leave()"
      (keydown)="press($event)"
    />
    <i class="icon icon-chevron-down" aria-hidden="true"></i>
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
  private opening = false;
  /** The keyboard may have gone on before the list is there. */
  private wanted = false;
  /** Pressed before the list was there. */
  private enter?: KeyboardEvent;
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef);
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('input');
  private readonly app = inject(AppRef, { optional: true });
  private readonly layout = inject(LayoutManager, { optional: true });
  private readonly registry = inject(TypeRegistryService, { optional: true });

  constructor() {
    const form = inject(FormStateDirective, { optional: true });
    // Somebody makes what they have not found, to choose it then.
    effect((onCleanup) => {
      if (form && this.list()?.holdsInput()) onCleanup(form.state().waitFor(() => this.end()));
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
    this.enter = undefined;
    const id = `lookup-${this.fieldId()}`;
    const list = await owner.openAssociatePopup(this.host, id, lookup.type, settings);
    this.opening = false;
    if (!this.wanted) list?.close();
    if (!list || !this.wanted) return;
    this.list.set(list);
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
    } else field.focus();
    if (this.enter) list.titleFunctions().searchKeyboardEvent?.(this.enter);
  }

  protected search(text: string): void {
    this.typed.set(text);
    this.enter = undefined;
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
      if (this.opening && key === 'Enter' && this.typed()) this.enter = event;
      void this.open();
    } else if (key === 'Escape') {
      event.stopPropagation();
      this.end();
    } else if (key === 'Tab') this.end();
    else {
      list.titleFunctions().searchKeyboardEvent?.(event);
      if (key !== 'Enter' || event.defaultPrevented) return;
      // Nothing was found that could be meant, which is no reason to save the form.
      event.preventDefault();
      this.end();
    }
  }

  /** A click into the list comes right after the keyboard has left. */
  protected leave(): void {
    if (!this.list()) this.end();
  }

  private choose(ids: readonly EntityId[]): void {
    this.end();
    this.chosen.emit(ids);
    // What has been made for the field leads back to it.
    this.field().nativeElement.focus();
  }

  /** Whatever closes the list, the field shows what is chosen. */
  private end(): void {
    this.wanted = false;
    this.typed.set(undefined);
    this.list()?.close();
  }
}
