import { untracked } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import type { AppRefImpl } from '../apps/app-ref';
import type { Closing } from '../apps/closing';
import type { LayoutState } from '../state/layout-state';

const log = getLogger('LayoutManager');

export type MemoryLevel = 'ok' | 'low' | 'medium' | 'critical';

/** How many tabs may stay, and for how long a tab must not have been used before it goes. */
const limits: Readonly<Record<MemoryLevel, { readonly kept: number; readonly unusedMs: number }>> = {
  critical: { kept: 1, unusedMs: 10_000 },
  low: { kept: 1, unusedMs: 60_000 },
  medium: { kept: 6, unusedMs: 900_000 },
  ok: { kept: 20, unusedMs: 1_800_000 },
};
const keptLowPriority = 5;
/** What the window starts with counts as unused only after this. */
const startMs = 5000;

/** Closes the tabs that were not used for the longest time. */
export function closeOldTabs(
  state: LayoutState,
  closing: Closing,
  level: MemoryLevel = 'ok',
  { startedAt = performance.timeOrigin, now = Date.now() } = {},
): void {
  const { kept, unusedMs } = limits[level] ?? limits.ok;
  const apps = untracked(() => state.appsByFocus().filter((app) => mayClose(app, level)));
  const isLow = (app: AppRefImpl) => app.keepOpen === 'LowPriority';
  const lowCount = apps.filter(isLow).length;
  if (apps.length <= kept && lowCount <= keptLowPriority) {
    if (level !== 'ok') {
      log.w(
        `Layoutmanager can't close old tabs despite memory ${level}, because total count ${apps.length} <= ${kept} and low prio count ${lowCount} <= ${keptLowPriority}`,
      )();
    }
    return;
  }
  const before = Math.max(now - unusedMs, startedAt + startMs);
  const unused = ({ appId }: AppRefImpl) =>
    (untracked(() => state.store.getApp(appId))?.lastFocusTimeMs ?? 0) <= before;

  // The last ones go first.
  const remaining = [...apps.filter((app) => !isLow(app)), ...apps.filter(isLow)];
  const closed: AppRefImpl[] = [];
  const inSight = untracked(state.results.centerAppId);
  const close = (app: AppRefImpl) => {
    if (app.appId === inSight || !closing.remove(app.appId)) return;
    remaining.splice(remaining.indexOf(app), 1);
    closed.push(app);
  };
  for (const app of remaining.toReversed()) if (remaining.length > kept && unused(app)) close(app);
  for (const app of remaining.toReversed()) {
    if (isLow(app) && remaining.filter(isLow).length > keptLowPriority) close(app);
  }
  const names = closed.map((app) => `${app.appId} (${app.appType.name})`).join(', ');
  log.i(
    `Finished closing old tabs was:${apps.length} is:${remaining.length}${names && ` closed ${names}`}`,
  )();
}

function mayClose(app: AppRefImpl, level: MemoryLevel): boolean {
  const critical = level === 'critical';
  if (app.associateOf !== undefined || app.keepOpen === 'Always') return false;
  // What somebody is typing is never thrown away for memory.
  if (app.holdsInput()) return false;
  if (app.keepOpen === 'MemoryPressure' && !critical) return false;
  const { createdInArea } = app;
  return (
    createdInArea === 'Center' || (critical && (createdInArea === 'LeftBar' || createdInArea === 'RightBar'))
  );
}
