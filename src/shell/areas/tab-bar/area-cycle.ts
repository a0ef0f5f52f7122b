import { untracked } from '@angular/core';
import type { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import type { AreaType } from '#ui/frame/contract/view-port';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { firstStop } from '../../keyboard/first-stop';
import { highlight } from '../highlight';

const order: readonly AreaType[] = [
  'TopBar',
  'LeftBar',
  'TabBar',
  'Center',
  'RightBar',
  'Popup',
  'PopupImportant',
  'BottomBar',
  'QuickBar',
];
/** Whoever comes back after a while starts at the first area again. */
const forgottenAfterMs = 5000;

/** Leads the keyboard from one part of the window to the next. */
export class AreaCycle {
  private index = -1;
  private lastMs = 0;
  private visited: HTMLElement | undefined;

  constructor(private readonly layout: LayoutManager) {}

  cycleAreas(nowMs = Date.now()): void {
    if (nowMs - this.lastMs > forgottenAfterMs) {
      this.index = -1;
      this.visited = undefined;
    }
    this.lastMs = nowMs;
    const first = firstStop();
    if (first && first !== this.visited) {
      this.visited = first;
      first.focus();
      highlight(first);
      return;
    }
    for (const _ of order) {
      this.index = (this.index + 1) % order.length;
      const area = order[this.index];
      if (area && untracked(() => this.enter(area))) return;
    }
  }

  private enter(area: AreaType): boolean {
    if (!this.layout.areaVisible(area)) return false;
    const app = this.appOf(area);
    // Cards lie there, if there are any.
    const isEmpty =
      area === 'PopupImportant' && !FocusHelper.getFocusableElements(app?.elementRef.nativeElement).length;
    if (isEmpty) return false;
    if (app) {
      app.focus();
      highlight(app.elementRef.nativeElement);
      return true;
    }
    const frame = document.querySelector(`.area[data-area="${area}"]`);
    const control = FocusHelper.getFocusableElements(frame ?? undefined)[0];
    if (!(control instanceof HTMLElement)) return false;
    control.focus();
    highlight(control);
    return true;
  }

  /** The first one on the page, or where apps lie over each other, the last used one. */
  private appOf(area: AreaType): AppRef | undefined {
    const byFocus = this.layout.getAppRefsSortedByFocus();
    const apps = byFocus.filter((app) => app.area() === area && app.layoutInfo().visible);
    if (area === 'Center' || area === 'Popup' || area === 'PopupImportant') {
      return apps[0] === byFocus[0] ? undefined : apps[0];
    }
    return apps.sort((a, b) => (isBefore(a, b) ? -1 : 1))[0];
  }
}

function isBefore(a: AppRef, b: AppRef): boolean {
  const position = a.elementRef.nativeElement.compareDocumentPosition(b.elementRef.nativeElement);
  return !!(position & Node.DOCUMENT_POSITION_FOLLOWING);
}
