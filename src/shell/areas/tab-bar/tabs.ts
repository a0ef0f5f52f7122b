import { computed, effect, Injectable, inject, linkedSignal, signal, untracked } from '@angular/core';
import { type AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { backFrom } from '../back';
import { listOpenApps, type OpenApp } from '../open-apps';
import { emptyHistory, forgetClosedTabs, visitTab } from './tab-history';

/** The tabs of the center, and the ways between them. */
@Injectable()
export class Tabs {
  private readonly layout = inject(LayoutManager);
  private readonly open = computed(() => listOpenApps(this.layout), { equal: sameApps });
  /** A window that is made small for a while keeps its tabs. */
  readonly list = linkedSignal<readonly OpenApp[], readonly OpenApp[]>({
    source: this.open,
    computation: (open, before) => (before && this.layout.viewPortInfo().smallOrPrint ? before.value : open),
  });

  private readonly history = signal(emptyHistory);
  /** At the first tab, the way back leads to where its app was opened. */
  readonly navigateBackward = computed(() => this.visited(-1) ?? backFrom(this.layout.centerAppRef()));
  readonly navigateForward = computed(() => this.visited(1));

  constructor() {
    effect(() => {
      const ids = new Set(this.list().map(({ app }) => app.appId));
      const center = this.layout.centerAppRef()?.appId;
      const remaining = forgetClosedTabs(untracked(this.history), ids);
      this.history.set(center && ids.has(center) ? visitTab(remaining, center) : remaining);
    });
  }

  /** To the neighbour of the present tab, and from the last one to the first. */
  move(offset: 1 | -1): void {
    const apps = untracked(this.list).map(({ app }) => app);
    const center = untracked(this.layout.centerAppRef);
    if (center) apps.at((apps.indexOf(center) + offset) % apps.length)?.focus();
  }

  /** Puts a tab where another one is, which makes room for it. */
  put(app: AppRef, at: AppRef): void {
    const ids = untracked(this.list).map((tab) => tab.app.appId);
    const others = ids.filter((id) => id !== app.appId);
    this.layout.updateTitleBarAppOrder(others.toSpliced(ids.indexOf(at.appId), 0, app.appId));
  }

  private visited(offset: 1 | -1): (() => void) | undefined {
    const { ids, index } = this.history();
    const app = this.layout.getAppRef(ids[index + offset] ?? '');
    if (!app) return undefined;
    return () => {
      this.history.set({ ids, index: index + offset });
      app.focus();
    };
  }
}

const sameApps = (a: readonly OpenApp[], b: readonly OpenApp[]) =>
  a.length === b.length && a.every(({ app, level }, i) => app === b[i]?.app && level === b[i]?.level);
