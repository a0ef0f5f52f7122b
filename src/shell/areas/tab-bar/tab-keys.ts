import { effect, inject, untracked } from '@angular/core';
import { AppSettingsService, type WindowHotkey } from '#ui/frame/contract/app-settings';
import { HotkeyService } from '#ui/frame/contract/hotkeys';
import { LayoutManager } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { AreaCycle } from './area-cycle';
import type { Tabs } from './tabs';

type Way = 'navigateBackward' | 'navigateForward';
type TabKey = Exclude<WindowHotkey, 'hotkeyFocusGlobalSearch'>;

/** The keys that lead through the window, as the user has chosen them. */
export function registerTabKeys(tabs: Tabs, showWay: (way: Way) => void): void {
  const hotkeys = inject(HotkeyService, { optional: true });
  if (!hotkeys) return;
  const { windowHotkeys } = inject(AppSettingsService);
  const cycle = new AreaCycle(inject(LayoutManager));
  const go = (way: Way) => {
    const lead = untracked(tabs[way]);
    if (!lead) return;
    lead();
    showWay(way);
  };
  const commands: Readonly<Record<TabKey, () => void>> = {
    hotkeyNextTab: () => tabs.move(1),
    hotkeyPrevTab: () => tabs.move(-1),
    hotkeyNextHistoryTab: () => go('navigateForward'),
    hotkeyPrevHistoryTab: () => go('navigateBackward'),
    hotkeyCycleAreas: () => cycle.cycleAreas(),
  };
  for (const [name, run] of Object.entries(commands) as [TabKey, () => void][]) {
    const chosen = dataEventToSignal(windowHotkeys[name]);
    effect((onCleanup) => {
      const hotkey = chosen();
      if (hotkey) onCleanup(hotkeys.register(hotkey, run, { ignoreGraceTime: true }));
    });
  }
}
