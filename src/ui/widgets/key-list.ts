import { Directive, ElementRef, inject, input, type OnDestroy, signal } from '@angular/core';

const framesToDraw = 5;

const columnsOf = (value: '' | 'row' | number) => (value === 'row' ? Infinity : value || 1);

function scrollerOf(element: Element): Element | undefined {
  for (let around = element.parentElement; around; around = around.parentElement) {
    const scrolls = /auto|scroll/.test(getComputedStyle(around).overflowY);
    if (scrolls && around.scrollHeight > around.clientHeight) return around;
  }
  return undefined;
}

/** A list that is one stop for the Tab key; the arrow keys move inside it, and from the last entry to the first. */
@Directive({ selector: '[ui-key-list]', exportAs: 'ui-key-list', host: { '(keydown)': 'move($event)' } })
export class KeyListDirective {
  /** The number of columns of a grid, or "row" when all entries stand side by side. */
  readonly columns = input(1, { alias: 'ui-key-list', transform: columnsOf });

  private readonly items = new Set<KeyListItemDirective>();
  /** Changes whenever one comes or goes. */
  readonly count = signal(0);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** On the way to an entry that has yet to be drawn, until the next key. */
  private leading: object | undefined;

  /** The one that Tab reaches. */
  readonly current = signal<KeyListItemDirective | undefined>(undefined);

  add(item: KeyListItemDirective): void {
    this.items.add(item);
    this.count.set(this.items.size);
    if (!this.current()) this.current.set(item);
  }

  remove(item: KeyListItemDirective): void {
    this.items.delete(item);
    this.count.set(this.items.size);
    if (this.current() === item) this.current.set(this.items.values().next().value);
  }

  /** Of those that lead somewhere, which headings don't that only fold. */
  get choices(): readonly HTMLElement[] {
    return this.inPageOrder().filter((element) => !element.hasAttribute('aria-expanded'));
  }

  get first(): HTMLElement | undefined {
    return this.choices[0];
  }

  protected move(event: KeyboardEvent): void {
    this.leading = undefined;
    if (event.altKey || event.ctrlKey || event.metaKey) return;
    const buttons = this.inPageOrder();
    const at = buttons.indexOf(event.target as HTMLElement);
    const next = at < 0 ? undefined : buttons[this.indexAfter(event.key, at, buttons.length)];
    const isFar = at >= 0 && this.columns() !== Infinity && this.scroll(event.key, buttons[at]!);
    if (!next && !isFar) return;
    event.preventDefault();
    next?.focus({ preventScroll: isFar });
  }

  /** Long lists draw only what is in sight: the keyboard follows once the rest is there. */
  private scroll(key: string, from: HTMLElement): boolean {
    const { top } = from.getBoundingClientRect();
    const pages = { PageDown: 1, PageUp: -1 }[key];
    const scroller = pages && scrollerOf(this.element);
    if (scroller) scroller.scrollTop += pages * scroller.clientHeight;
    else if (key === 'End') this.element.scrollIntoView({ block: 'end' });
    else if (key === 'Home') this.element.scrollIntoView({ block: 'start' });
    else return false;
    const distance = (item: HTMLElement) => Math.abs(item.getBoundingClientRect().top - top);
    const leading = {};
    this.leading = leading;
    const follow = (frames: number) => {
      if (this.leading !== leading) return;
      const items = this.inPageOrder();
      const next = pages
        ? items.toSorted((a, b) => distance(a) - distance(b))[0]
        : items.at(key === 'End' ? -1 : 0);
      next?.focus({ preventScroll: true });
      if (frames) requestAnimationFrame(() => follow(frames - 1));
    };
    requestAnimationFrame(() => follow(framesToDraw));
    return true;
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
