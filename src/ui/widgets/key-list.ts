import { Directive, ElementRef, inject, input, type OnDestroy, signal } from '@angular/core';

const columnsOf = (value: '' | 'row' | number) => (value === 'row' ? Infinity : value || 1);

/** A list that is one stop for the Tab key; the arrow keys move inside it, and from the last entry to the first. */
@Directive({ selector: '[ui-key-list]', exportAs: 'ui-key-list', host: { '(keydown)': 'move($event)' } })
export class KeyListDirective {
  /** The number of columns of a grid, or "row" when all entries stand side by side. */
  readonly columns = input(1, { alias: 'ui-key-list', transform: columnsOf });

  private readonly items = new Set<KeyListItemDirective>();

  /** The one that Tab reaches. */
  readonly current = signal<KeyListItemDirective | undefined>(undefined);

  add(item: KeyListItemDirective): void {
    this.items.add(item);
    if (!this.current()) this.current.set(item);
  }

  remove(item: KeyListItemDirective): void {
    this.items.delete(item);
    if (this.current() === item) this.current.set(this.items.values().next().value);
  }

  /** Of those that lead somewhere, which headings don't that only fold. */
  get first(): HTMLElement | undefined {
    return this.inPageOrder().find((element) => !element.hasAttribute('aria-expanded'));
  }

  protected move(event: KeyboardEvent): void {
    if (event.altKey || event.ctrlKey || event.metaKey) return;
    const buttons = this.inPageOrder();
    const at = buttons.indexOf(event.target as HTMLElement);
    const next = at < 0 ? undefined : buttons[this.indexAfter(event.key, at, buttons.length)];
    if (!next) return;
    event.preventDefault();
    next.focus();
  }

  /** -1 for a key that leads nowhere. */
  private indexAfter(key: string, at: number, count: number): number {
    const columns = this.columns();
    const beside = columns > 1 ? 1 : Number.NaN;
    const steps: Readonly<Record<string, number>> = {
      ArrowDown: columns,
      ArrowUp: -columns,
      ArrowRight: beside,
      ArrowLeft: -beside,
      Home: -at,
      End: count - 1 - at,
    };
    return (at + (steps[key] ?? Number.NaN) + count) % count;
  }

  /** Lists grow and are sorted, so the order of registration says nothing. */
  private inPageOrder(): HTMLElement[] {
    return [...this.items]
      .map(({ element }) => element)
      .filter((element) => element.checkVisibility() && !element.matches(':disabled'))
      .sort((a, b) => (a.compareDocumentPosition(b) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1));
  }
}

/** The main button of a row inside a `ui-key-list`. */
@Directive({
  selector: '[ui-key-item]',
  host: { '[tabIndex]': 'list.current() === this ? 0 : -1', '(focus)': 'list.current.set(this)' },
})
export class KeyListItemDirective implements OnDestroy {
  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly list = inject(KeyListDirective);

  constructor() {
    this.list.add(this);
  }

  ngOnDestroy(): void {
    this.list.remove(this);
  }
}
