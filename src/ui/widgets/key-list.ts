import { Directive, ElementRef, inject, type OnDestroy, signal } from '@angular/core';

const steps: Readonly<Record<string, (at: number, count: number) => number>> = {
  ArrowDown: (at, count) => Math.min(at + 1, count - 1),
  ArrowUp: (at) => Math.max(at - 1, 0),
  Home: () => 0,
  End: (_, count) => count - 1,
};

/** A list that is one stop for the Tab key; the arrow keys move inside it. */
@Directive({ selector: '[ui-key-list]', host: { '(keydown)': 'move($event)' } })
export class KeyListDirective {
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

  protected move(event: KeyboardEvent): void {
    const step = steps[event.key];
    if (!step || event.altKey || event.ctrlKey || event.metaKey) return;
    const buttons = this.inPageOrder();
    const at = buttons.indexOf(event.target as HTMLElement);
    if (at < 0) return;
    event.preventDefault();
    buttons[step(at, buttons.length)]?.focus();
  }

  /** Lists grow and are sorted, so the order of registration says nothing. */
  private inPageOrder(): HTMLElement[] {
    return [...this.items]
      .map(({ element }) => element)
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
