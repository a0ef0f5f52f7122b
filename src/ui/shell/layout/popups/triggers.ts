import { untracked } from '@angular/core';
import { getLogger } from '../../../../foundation/contract/logging';
import type { AnchoredPopup, AppRef, OpenedApp, PopupTrigger } from '../../contract/layout';
import type { Associates } from '../apps/associates';
import type { Closing } from '../apps/closing';
import type { Focusing } from '../apps/focusing';
import type { LayoutState } from '../state/layout-state';

const log = getLogger('LayoutManager');

const defaultHoverOpenMs = 500;
/** A click this soon after the mouse opened a popup was aimed at opening it. */
const clickAfterHoverMs = 1500;
const hoverCheckMs = 250;

/** Opens and closes a popup as its anchor is pointed at, clicked or typed on. */
export class PopupTriggers {
  constructor(
    private readonly state: LayoutState,
    private readonly associates: Associates,
    private readonly closing: Closing,
    private readonly focusing: Focusing,
  ) {}

  openPopupOn(anchor: HTMLElement, popup: AnchoredPopup, alignTo = anchor): PopupTrigger {
    const listening = new AbortController();
    const { signal } = listening;
    let open: AppRef | undefined;
    let hoveredSince: number | undefined;
    let hoverTimer: ReturnType<typeof setTimeout> | undefined;

    const show = async (byHover = false): Promise<OpenedApp<unknown>> => {
      const info = await popup.info();
      if (!info) return undefined;
      const ownerId = untracked(() => this.state.appOfElement(anchor))?.appId;
      const { settings, standalone, subId, type } = info;
      const opened = await this.associates.open({
        ownerId,
        subId,
        standalone,
        type,
        settings,
        area: 'Popup',
        anchor: alignTo,
        keepFocus: byHover,
      });
      if (!opened || opened === open) return opened;
      open = opened;
      hoveredSince = byHover ? Date.now() : undefined;
      if (popup.prohibitClose) this.closing.prohibitions.set(opened.appId, popup.prohibitClose);
      this.closeByKeys(opened, popup.closeKeysInPopup);
      opened.onClose(() => {
        open = undefined;
        popup.onClose?.();
      });
      popup.onCreate?.(opened);
      if (byHover) this.closeWhenLeft(opened, anchor, () => hoveredSince !== undefined);
      return opened;
    };
    const showLogged = (byHover = false) =>
      show(byHover).catch((error: unknown) => log.reason('Resolve promise for popup info', error)());

    const click = (event: MouseEvent) => {
      clearTimeout(hoverTimer);
      const primary = event.type === 'click';
      const tapped = !!popup.openOnHover && untracked(this.state.results.viewPortInfo).smallOrPrint;
      if (primary && !popup.openOnClick && !tapped) return;
      event.preventDefault();
      event.stopPropagation();
      if (!open) {
        void showLogged();
        return;
      }
      const justHovered = hoveredSince !== undefined && Date.now() - hoveredSince < clickAfterHoverMs;
      // From now on, leaving it with the mouse doesn't close it any more.
      hoveredSince = undefined;
      if (primary && popup.doubleClickAction?.()) return;
      if (justHovered || popup.stayOpenAfterClick) this.focusing.touch(open.appId);
      else open.close();
    };
    anchor.addEventListener('click', click, { signal });
    anchor.addEventListener('contextmenu', click, { signal });

    if (popup.openOnHover) {
      const enter = ({ pointerType }: PointerEvent) => {
        if (pointerType !== 'mouse' || open) return;
        hoverTimer = setTimeout(() => void showLogged(true), popup.hoverOpenTimeout ?? defaultHoverOpenMs);
      };
      anchor.addEventListener('pointerenter', enter, { signal });
      anchor.addEventListener('pointerleave', () => clearTimeout(hoverTimer), { signal });
    }

    const { closeKeysInAnchor, openKeys } = popup;
    const press = (event: KeyboardEvent) => {
      const closes = open && hasKey(closeKeysInAnchor, event);
      const opens = !open && openKeys && (!openKeys.length || hasKey(openKeys, event));
      if (!closes && !opens) return;
      event.preventDefault();
      event.stopPropagation();
      if (closes) open?.close();
      else void showLogged();
    };
    if (openKeys || closeKeysInAnchor) anchor.addEventListener('keyup', press, { signal });

    const unregister = () => {
      clearTimeout(hoverTimer);
      listening.abort();
    };
    return { trigger: () => show(), unregister };
  }

  private closeByKeys(popup: AppRef, keys: readonly string[] | undefined): void {
    if (!keys?.length) return;
    popup.elementRef.nativeElement.addEventListener('keyup', (event) => {
      // Escape closes the popups of the window one by one, in the order of their use.
      if (event.key !== 'Escape' && hasKey(keys, event)) popup.close();
    });
  }

  /** The mouse may go on into the popup, and into others that were opened from there. */
  private closeWhenLeft(popup: AppRef, anchor: HTMLElement, byHover: () => boolean): void {
    const timer = setInterval(() => {
      if (!byHover()) {
        clearInterval(timer);
        return;
      }
      const hovered = untracked(() => this.state.appOfElement(lastHovered()));
      const inside =
        hovered && this.state.store.getAppWithAssociated(hovered.appId).some(({ id }) => id === popup.appId);
      if (inside || anchor.matches(':hover')) return;
      popup.close();
    }, hoverCheckMs);
    popup.onClose(() => clearInterval(timer));
  }
}

/** The innermost element under the mouse. */
function lastHovered(): HTMLElement | undefined {
  return [...document.querySelectorAll<HTMLElement>(':hover')].at(-1);
}

function hasKey(keys: readonly string[] | undefined, { key }: KeyboardEvent): boolean {
  return !!keys?.some((name) => name === key || name.toLowerCase() === key.toLowerCase());
}
