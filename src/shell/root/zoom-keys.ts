import { DestroyRef, inject } from '@angular/core';
import { HotkeyService } from '#ui/frame/contract/hotkeys';
import { ZoomService } from '#ui/frame/contract/zoom';

/** As in every browser, which has these keys itself. */
export function registerZoomKeys(): void {
  const [zoom, hotkeys] = [
    inject(ZoomService, { optional: true }),
    inject(HotkeyService, { optional: true }),
  ];
  if (!zoom?.supported || !hotkeys) return;
  const actions: Readonly<Record<string, () => void>> = {
    'CmdOrCtrl+Plus': () => zoom.zoomIncrease(),
    // The same key without Shift, where it takes Shift to write a plus.
    'CmdOrCtrl+=': () => zoom.zoomIncrease(),
    'CmdOrCtrl+-': () => zoom.zoomDecrease(),
    'CmdOrCtrl+0': () => zoom.zoomReset(),
  };
  for (const [keys, action] of Object.entries(actions)) {
    inject(DestroyRef).onDestroy(
      hotkeys.register(keys, action, { ignoreGraceTime: true, inQuestions: true }),
    );
  }
}
