import { MemoryStorage, type Page } from './page';

/** A browser's local storage for tests; full beyond `limit` characters. */
export class FakeStorage extends MemoryStorage {
  constructor(public limit = Number.POSITIVE_INFINITY) {
    super();
  }

  override setItem(key: string, value: string): void {
    const others = [...this.items].filter(([name]) => name !== key);
    const size = [...others, [key, value]].flat().join('').length;
    if (size > this.limit) throw new DOMException('full', 'QuotaExceededError');
    super.setItem(key, value);
  }
}

/** A page with a history that a test can walk through. */
export class FakePage implements Page {
  name = '';
  title = '';
  startedFromHomeScreen = false;
  readonly entries: { href: string; state: unknown }[];
  private index = 0;
  private navigated: (state: unknown) => void = () => {};
  private stored: (key: string, value: string | null) => void = () => {};

  constructor(
    href = 'http://localhost/index.html',
    readonly localStorage?: FakeStorage,
  ) {
    this.entries = [{ href, state: null }];
  }

  get href(): string {
    return this.entries[this.index]!.href;
  }

  readonly history = {
    state: null as unknown,
    replaceState: (state: unknown, _: string, href: string) => {
      this.history.state = state;
      this.entries[this.index] = { href, state };
    },
    pushState: (state: unknown, _: string, href: string) => {
      this.history.state = state;
      this.entries.splice(++this.index, Number.POSITIVE_INFINITY, { href, state });
    },
  };

  go(steps: number): void {
    this.index += steps;
    this.history.state = this.entries[this.index]!.state;
    this.navigated(this.history.state);
  }

  /** As if another window had written. */
  hear(key: string, value: string | null): void {
    this.stored(key, value);
  }

  onNavigation(handler: (state: unknown) => void): void {
    this.navigated = handler;
  }

  onStorageChange(handler: (key: string, value: string | null) => void): void {
    this.stored = handler;
  }
}
