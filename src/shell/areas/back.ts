import { DestroyRef, effect, Injectable, inject, untracked } from '@angular/core';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { type AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { NavigationOpener } from './navigation';

/** Leads back from an app to the one through which it was opened, while that is still there. */
export function backFrom(app: AppRef | undefined): (() => void) | undefined {
  const target = app?.backToTarget();
  if (typeof target === 'function') return target;
  return target && isOpen(target) ? () => target.focus() : undefined;
}

const isOpen = (app: AppRef) => app.layoutManager.getAppRef(app.appId) === app;

/** A phone's way back: out of what was opened last, then to what was there before. */
@Injectable()
export class WayBack {
  private readonly layout = inject(LayoutManager);
  private readonly menu = inject(NavigationOpener);
  /** Each app once, so that nobody has to go back as often as they went to and fro. */
  private visited: readonly AppRef[] = [];
  /** Nobody has been where the window passes by until somebody touches it. */
  private hasBegun = false;

  constructor() {
    effect(() => {
      const app = this.layout.centerAppRef();
      untracked(() => this.visit(app));
    });
    const listening = new AbortController();
    const begin = () => {
      this.hasBegun = true;
      listening.abort();
    };
    for (const type of ['pointerdown', 'keydown']) {
      addEventListener(type, begin, { capture: true, signal: listening.signal });
    }
    inject(DestroyRef).onDestroy(() => listening.abort());
  }

  /** Answers whether there was a way; there is none at the beginning. */
  go(): boolean {
    return untracked(() => this.closeLast() || this.leaveApp());
  }

  private visit(app: AppRef | undefined): void {
    if (!app) return;
    const left = this.visited.at(-1);
    const cameBack = left?.backToTarget() === app;
    const others = this.visited.filter(
      (other) => other !== app && isOpen(other) && !(cameBack && other === left),
    );
    this.visited = this.hasBegun ? [...others, app] : [app];
  }

  private closeLast(): boolean {
    if (closeOverlay()) return true;
    if (this.menu.isOpen()) {
      this.menu.close();
      return true;
    }
    const popups = this.layout.getAllAppRefs('Popup');
    const last = this.layout.getAppRefsSortedByFocus().find((app) => popups.includes(app));
    // One that holds words stays, and so does what lies below it.
    last?.closeByUser();
    return !!last;
  }

  private leaveApp(): boolean {
    const app = this.layout.centerAppRef();
    const target = app?.backToTarget();
    if (typeof target === 'function') {
      target();
      return true;
    }
    // Nobody sees a step to something that stands there anyway.
    const isAway = (other: AppRef) => other !== app && isOpen(other) && !other.layoutInfo().visible;
    const next = target && isAway(target) ? target : this.visited.findLast(isAway);
    if (!next) return false;
    this.visited = this.visited.filter((other) => other !== app);
    next.focus();
    // The app of a phone shows no tabs in which it could be found again.
    if (next === target && MobileNativeHelper.mobileNative) app?.closeByUser();
    return true;
  }
}

/** Menus, lists of choices and questions close with the Escape key. */
function closeOverlay(): boolean {
  const panes = [...document.querySelectorAll('.cdk-overlay-pane')];
  const last = panes.findLast((pane) => pane.checkVisibility() && !pane.querySelector('ui-tooltip'));
  const escapeKey = { key: 'Escape', keyCode: 27, bubbles: true, cancelable: true };
  const target = last?.querySelector('[role=menu]') ?? last;
  const isTaken = target?.dispatchEvent(new KeyboardEvent('keydown', escapeKey)) === false;
  // Some close only when the key is let go.
  if (isTaken) target?.dispatchEvent(new KeyboardEvent('keyup', escapeKey));
  return isTaken || (!!last && !last.isConnected);
}
