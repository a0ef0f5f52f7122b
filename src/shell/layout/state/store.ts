import { computed, signal, untracked } from '@angular/core';
import type { AreaType } from '#ui/frame/contract/view-port';
import type { AppEntry } from './entries';

type Filter = (entry: AppEntry) => boolean;

/** The window's record of its open apps, from which each layout is made. */
export class LayoutStore {
  private readonly entries = signal<ReadonlyMap<string, AppEntry>>(new Map());
  private lastFocusTimeMs = 0;

  readonly apps = computed(() => [...this.entries().values()].sort((a, b) => a.sortValue - b.sortValue));
  private readonly byFocus = computed(() =>
    this.apps().toSorted((a, b) => b.lastFocusTimeMs - a.lastFocusTimeMs),
  );

  getApp(id: string | undefined): AppEntry | undefined {
    return id === undefined ? undefined : this.entries().get(id);
  }

  getAppsByArea(area: AreaType): readonly AppEntry[] {
    return this.apps().filter((entry) => entry.area === area);
  }

  /** The focused app first. */
  getAppsByFocus(filter: Filter = () => true): readonly AppEntry[] {
    return this.byFocus().filter(filter);
  }

  getCurrentFocusApp(): AppEntry | undefined {
    return this.byFocus()[0];
  }

  /** The app, its owner, the owner's owner, and so on. */
  getAppWithAssociated(id: string): readonly AppEntry[] {
    const chain = new Set<AppEntry>();
    for (let entry = this.getApp(id); entry && !chain.has(entry); entry = this.getApp(entry.associateOf)) {
      chain.add(entry);
    }
    return [...chain];
  }

  /** The app and all that was opened on its behalf, directly or through others. */
  getAppWithAssociates(id: string): readonly AppEntry[] {
    const found = new Set<AppEntry>();
    const collect = (entry: AppEntry | undefined) => {
      if (!entry || found.has(entry)) return;
      found.add(entry);
      for (const other of this.apps()) if (other.associateOf === entry.id) collect(other);
    };
    collect(this.getApp(id));
    return [...found];
  }

  /** Later than all others, even when several apps are focused within a millisecond. */
  nextFocusTimeMs(): number {
    this.lastFocusTimeMs = Math.max(Date.now(), this.lastFocusTimeMs + 1);
    return this.lastFocusTimeMs;
  }

  getNextSortValue(): number {
    return (this.apps().at(-1)?.sortValue ?? 0) + 1;
  }

  addOrUpdateApp(...changed: readonly AppEntry[]): void {
    // The clock may have been behind when these were saved.
    this.lastFocusTimeMs = Math.max(this.lastFocusTimeMs, ...changed.map((entry) => entry.lastFocusTimeMs));
    this.entries.update(
      (entries) => new Map([...entries, ...changed.map((entry) => [entry.id, entry] as const)]),
    );
  }

  updateApp(id: string, change: Partial<AppEntry>): void {
    const entry = untracked(() => this.getApp(id));
    const changes =
      entry && Object.entries(change).some(([name, value]) => entry[name as keyof AppEntry] !== value);
    if (changes) this.addOrUpdateApp({ ...entry, ...change });
  }

  /** The apps take each other's places, in this order. */
  orderApps(ids: readonly string[]): void {
    const entries = ids.flatMap((id) => this.getApp(id) ?? []);
    const places = entries.map(({ sortValue }) => sortValue).sort((a, b) => a - b);
    this.addOrUpdateApp(...entries.map((entry, i) => ({ ...entry, sortValue: places[i] ?? 0 })));
  }

  removeApps(ids: readonly string[]): void {
    this.entries.update((entries) => new Map([...entries].filter(([id]) => !ids.includes(id))));
  }

  clear(): void {
    this.entries.set(new Map());
  }
}
