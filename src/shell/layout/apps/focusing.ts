import { untracked } from '@angular/core';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import type { KeyboardRules } from '../../keyboard/window-keyboard';
import { FramedElement } from '../highlight/framed-element';
import type { PopupTracking } from '../popups/tracking';
import type { AppEntry } from '../state/entries';
import type { LayoutState } from '../state/layout-state';
import type { AppRefImpl } from './app-ref';
import type { Closing } from './closing';

interface FocusOptions {
  readonly preferSearch?: boolean;
  /** Frames the app for a moment when it was in sight already, so that the choice shows an effect. */
  readonly ping?: boolean;
}

interface Focusable {
  focus?(preferSearch: boolean): void;
}

interface FocusRequest {
  readonly appId: string;
  readonly preferSearch: boolean;
  readonly isFree: () => boolean;
}

const pingMs = 1000;

/** Which app was used last, and where the keyboard is. */
export class Focusing {
  /** An app that is framed for a moment. */
  readonly pinged: FramedElement;
  private requested: FocusRequest | undefined;

  constructor(
    private readonly state: LayoutState,
    private readonly closing: Closing,
    private readonly popups: PopupTracking,
    private readonly keyboard: KeyboardRules,
  ) {
    this.pinged = new FramedElement(state);
    closing.onFocusLost = () => {
      const next = untracked(() => state.store.getCurrentFocusApp());
      if (next) this.request(next.id);
    };
  }

  /** Brings the app forward and moves the keyboard into it. */
  focus(appId: string, { ping = false, preferSearch = false }: FocusOptions = {}): void {
    const placedId = this.state.placedAppId(appId);
    this.state.store.updateApp(placedId, { userMinimized: false });
    this.request(placedId, preferSearch);
    this.touch(placedId, ping);
  }

  /** The user did something in the app: it is the last used one, and popups beside it close. Tells whether any has. */
  touch(appId: string, ping = false): boolean {
    return untracked(() => {
      const { store } = this.state;
      const chain = store.getAppWithAssociated(this.state.placedAppId(appId));
      const focused = chain[0];
      if (!focused) return false;
      const times = chain.toReversed().map((entry) => {
        const lastFocusTimeMs = store.nextFocusTimeMs();
        const pinged = ping && this.mayPing(entry, focused, lastFocusTimeMs);
        if (pinged) this.ping(entry.id);
        return { ...entry, lastFocusTimeMs, lastPing: pinged ? lastFocusTimeMs : entry.lastPing };
      });
      store.addOrUpdateApp(...times);
      return this.closeBeside(focused);
    });
  }

  /** The user clicked somewhere, or went there with the Tab key. Tells whether that has closed something. */
  used(target: EventTarget | null): boolean {
    if (!(target instanceof Element)) return false;
    // A click on what a popup stands beside is the popup's own business.
    const app = this.popups.openedAt(target) ?? untracked(() => this.state.appOfElement(target));
    const last = untracked(() => this.state.store.getCurrentFocusApp());
    const isLast = app && last?.id === this.state.placedAppId(app.appId);
    return app && !isLast ? this.touch(app.appId) : this.closeBeside(app && last);
  }

  /** One family of popups at a time; a notice, such as a ringing call, leaves them alone. */
  closeBeside(used: AppEntry | undefined): boolean {
    if (used?.area === 'PopupImportant') return false;
    return untracked(() => {
      const closed = [this.closing.closeOther(used, 'Popup'), this.closing.closeOther(used, 'Navigation')];
      return closed.includes(true);
    });
  }

  /** Remembers where the keyboard is, to bring it back there. */
  keyboardIn(target: EventTarget | null): void {
    if (!(target instanceof HTMLElement)) return;
    const app = untracked(() => this.state.appOfElement(target));
    if (app) app.lastFocusedElement = target;
  }

  /** The keyboard moves after the next layout, when the app is in its place, and so does what is typed until then. */
  request(appId: string, preferSearch = false): void {
    this.requested = { appId, preferSearch, isFree: this.keyboard.watch() };
    this.keyboard.waitFor();
  }

  carryOutRequest(): void {
    const { requested } = this;
    const ref = untracked(() => this.state.getAppRef(requested?.appId));
    if (!requested || !ref) return;
    this.requested = undefined;
    if (requested.isFree()) untracked(() => this.moveKeyboard(ref, requested.preferSearch));
  }

  private moveKeyboard(ref: AppRefImpl, search: boolean): void {
    const preferSearch = search || (!!ref.titleFunctions().supportsSearch && ref.searchTerm() !== '');
    const last = preferSearch ? undefined : ref.lastFocusedElement;
    last?.focus({ preventScroll: true });
    // It may have gone, or show itself only while one points at its row.
    if (last && last === document.activeElement) return;
    const before = { element: document.activeElement, isFree: this.keyboard.isFree() };
    const parts = [ref.component, ref.stickyBottomRef?.instance, ref.stickyTopRef?.instance] as Focusable[];
    const part = parts.find((candidate) => candidate?.focus);
    part?.focus?.(preferSearch);
    // It may still have to draw its first control.
    const hasMoved = document.activeElement !== before.element || this.keyboard.isFree() !== before.isFree;
    if (part && (hasMoved || ref.elements().some((one) => one.contains(before.element)))) return;
    const control = FocusHelper.firstControlIn(ref.element);
    if (!control) {
      // The arrow keys still scroll.
      ref.element.tabIndex = 0;
      ref.element.addEventListener('blur', () => ref.element.removeAttribute('tabindex'), { once: true });
    }
    this.keyboard.give(control ?? ref.element);
  }

  private mayPing(entry: AppEntry, focused: AppEntry, nowMs: number): boolean {
    const { centerAppId, viewPortInfo } = this.state.results;
    return (
      entry.area === 'Center' &&
      !viewPortInfo().smallOrPrint &&
      centerAppId() === entry.id &&
      nowMs - (entry.lastPing ?? 0) > pingMs &&
      nowMs - entry.createdAt > pingMs &&
      (focused.associateOf === undefined || focused.area === 'Center')
    );
  }

  private ping(appId: string): void {
    const element = this.state.getAppRef(appId)?.element;
    this.pinged.element.set(element);
    setTimeout(() => this.pinged.element.update((now) => (now === element ? undefined : now)), pingMs);
  }
}
