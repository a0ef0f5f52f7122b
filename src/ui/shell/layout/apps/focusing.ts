import { untracked } from '@angular/core';
import { PlatformInfo } from '../../../../foundation/contract/client';
import { FramedElement } from '../highlight/framed-element';
import type { PopupTracking } from '../popups/tracking';
import type { AppEntry } from '../state/entries';
import type { LayoutState } from '../state/layout-state';
import type { AppRefImpl } from './app-ref';
import type { Closing } from './closing';
import { FocusHelper } from './focus-helper';

interface FocusOptions {
  readonly preferSearch?: boolean;
  /** Frames the app for a moment when it was in sight already, so that the choice shows an effect. */
  readonly ping?: boolean;
}

interface Focusable {
  focus?(preferSearch: boolean): void;
}

const pingMs = 1000;

/** Which app was used last, and where the keyboard is. */
export class Focusing {
  /** An app that is framed for a moment. */
  readonly pinged: FramedElement;
  private requested: { readonly appId: string; readonly preferSearch: boolean } | undefined;

  constructor(
    private readonly state: LayoutState,
    private readonly closing: Closing,
    private readonly popups: PopupTracking,
  ) {
    this.pinged = new FramedElement(state);
  }

  /** Brings the app forward and moves the keyboard into it. */
  focus(appId: string, { ping = false, preferSearch = false }: FocusOptions = {}): void {
    this.touch(appId, ping);
    this.request(this.state.placedAppId(appId), preferSearch);
  }

  /** The user did something in the app: it is the last used one, and popups beside it close. */
  touch(appId: string, ping = false): void {
    untracked(() => {
      const { store } = this.state;
      const chain = store.getAppWithAssociated(this.state.placedAppId(appId));
      const focused = chain[0];
      if (!focused) return;
      const times = chain.toReversed().map((entry) => {
        const lastFocusTimeMs = store.nextFocusTimeMs();
        const pinged = ping && this.mayPing(entry, focused, lastFocusTimeMs);
        if (pinged) this.ping(entry.id);
        return { ...entry, lastFocusTimeMs, lastPing: pinged ? lastFocusTimeMs : entry.lastPing };
      });
      store.addOrUpdateApp(...times);
      if (focused.area !== 'PopupImportant') this.closeBeside(focused);
    });
  }

  /** The user clicked somewhere, or went there with the Tab key. */
  used(target: EventTarget | null): void {
    if (!(target instanceof Element)) return;
    // A click on what a popup stands beside is the popup's own business.
    const app = this.popups.openedAt(target) ?? untracked(() => this.state.appOfElement(target));
    const last = untracked(() => this.state.store.getCurrentFocusApp());
    if (app && last?.id !== this.state.placedAppId(app.appId)) this.touch(app.appId);
    else untracked(() => this.closeBeside(app && last));
  }

  /** Remembers where the keyboard is, to bring it back there. */
  keyboardIn(target: EventTarget | null): void {
    if (!(target instanceof HTMLElement)) return;
    const app = untracked(() => this.state.appOfElement(target));
    if (app) app.lastFocusedElement = target;
  }

  private closeBeside(focused: AppEntry | undefined): void {
    this.closing.closeOther(focused, 'Popup');
    this.closing.closeOther(focused, 'Navigation');
  }

  /** The keyboard moves after the next layout, when the app is in its place. */
  request(appId: string, preferSearch = false): void {
    this.requested = { appId, preferSearch };
  }

  carryOutRequest(): void {
    const { requested } = this;
    const ref = untracked(() => this.state.getAppRef(requested?.appId));
    if (!requested || !ref) return;
    this.requested = undefined;
    untracked(() => this.moveKeyboard(ref, requested.preferSearch));
  }

  private moveKeyboard(ref: AppRefImpl, search: boolean): void {
    const preferSearch = search || (!!ref.titleFunctions().supportsSearch && ref.searchTerm() !== '');
    if (!preferSearch && ref.lastFocusedElement?.isConnected) {
      ref.lastFocusedElement.focus({ preventScroll: true });
      return;
    }
    const parts = [ref.component, ref.stickyBottomRef?.instance, ref.stickyTopRef?.instance] as Focusable[];
    const part = parts.find((candidate) => candidate?.focus);
    if (part) part.focus?.(preferSearch);
    // A touched text field would open the keyboard over half the window.
    else if (!PlatformInfo.isTouch()) FocusHelper.focusWithinNodes(ref.element);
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
