import { computed, signal, untracked } from '@angular/core';

/** The places on the page that hold the search term, and the one that the reader looks at. */
export class Matches {
  private readonly elements = signal<readonly HTMLElement[]>([]);
  readonly index = signal(0);
  readonly count = computed(() => this.elements().length);

  /** Results of a search are read from their top, a topic from the first match on. */
  collect(viewer: HTMLElement, scrolls: boolean): void {
    this.elements.set([...viewer.querySelectorAll<HTMLElement>('span.highlighted-text, mark')]);
    this.index.set(0);
    this.show(scrolls);
  }

  clear(): void {
    this.elements.set([]);
  }

  /** The last one is followed by the first. */
  changeLocalSearchIndex(by: number): void {
    const count = untracked(this.count);
    if (!count) return;
    this.index.update((index) => (index + by + count) % count);
    this.show(true);
  }

  private show(scrolls: boolean): void {
    const elements = untracked(this.elements);
    const current = elements[untracked(this.index)];
    for (const element of elements) element.classList.toggle('current', element === current);
    if (scrolls)
      (current?.closest('.hit') ?? current)?.scrollIntoView({ behavior: 'smooth', block: 'center' });
  }
}
