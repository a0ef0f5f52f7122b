import { DestroyRef, inject, untracked } from '@angular/core';
import { PlatformInfo } from '../../../../foundation/contract/client';
import { type KeyBind, KeyboardActionService } from '../../contract/keyboard';
import { LayoutManager } from '../../contract/layout';
import { AreaCycle } from './area-cycle';
import type { Tabs } from './tabs';

interface Command {
  /** Of the text that describes it. */
  readonly description: string;
  readonly keyBind: KeyBind;
  readonly run: () => void;
}

// As in a browser, whose own history would lead out of the application.
const [back, forward]: readonly [KeyBind, KeyBind] = PlatformInfo.isMac()
  ? [
      { key: '[', metaKey: true },
      { key: ']', metaKey: true },
    ]
  : [
      { key: 'ArrowLeft', altKey: true },
      { key: 'ArrowRight', altKey: true },
    ];

/** The keys that lead through the window; a browser keeps those with the Tab key for its own tabs. */
export function registerTabKeys(tabs: Tabs): void {
  const keyboard = inject(KeyboardActionService);
  const cycle = new AreaCycle(inject(LayoutManager));
  const commands: readonly Command[] = [
    { description: 'hotkey.next-tab', keyBind: { key: 'Tab', ctrlKey: true }, run: () => tabs.move(1) },
    {
      description: 'hotkey.prev-tab',
      keyBind: { key: 'Tab', ctrlKey: true, shiftKey: true },
      run: () => tabs.move(-1),
    },
    { description: 'hotkey.prev-history-tab', keyBind: back, run: () => untracked(tabs.back)?.() },
    { description: 'hotkey.next-history-tab', keyBind: forward, run: () => untracked(tabs.forward)?.() },
    { description: 'hotkey.cycle-areas', keyBind: { key: 'F6' }, run: () => cycle.next() },
  ];
  for (const { run, ...command } of commands) {
    const remove = keyboard.register({
      ...command,
      actionType: 'keydown',
      priority: 1000,
      scope: 'Global',
      enableOnInput: true,
      action: (event) => {
        event.preventDefault();
        run();
      },
    });
    inject(DestroyRef).onDestroy(remove);
  }
}
