import { untracked } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import type { AnchoredPopup, AppRef, OpenedApp, PopupTrigger } from '#ui/frame/contract/layout';
import { wasPressedAt } from '#ui/widgets/own-doing';
import type { LayoutManagerImpl } from '../layout-manager';

const log = getLogger('LayoutManager');

const defaultHoverOpenMs = 500;
/** A click this soon after the mouse opened a popup was aimed at opening it. */
const clickAfterHoverMs = 1500;
const hoverCheckMs = 250;

/** Opens and closes a popup as its anchor is pointed at, clicked or typed on. */
export class AnchorTrigger implements PopupTrigger {
  private readonly listening = new AbortController();
  private open: AppRef | undefined;
  /** While the popup is there only because the mouse is. */
  private hoveredSince: number | undefined;
  private hoverTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly manager: LayoutManagerImpl,
    private readonly anchor: HTMLElement,
    private readonly popup: AnchoredPopup,
    private readonly alignTo: HTMLElement,
  ) {
    const { signal } = this.listening;
    anchor.addEventListener('click', (event) => this.click(event), { signal });
    anchor.addEventListener('contextmenu', (event) => this.click(event), { signal });
    if (popup.openOnHover) {
      anchor.addEventListener('pointerenter', (event) => this.enter(event), { signal });
      // What is pressed inside of it may open something of its own.
      for (const end of ['pointerleave', 'pointerdown'])
        anchor.addEventListener(end, () => clearTimeout(this.hoverTimer), { signal });
    }
    if (popup.openKeys || popup.closeKeysInAnchor) {
      anchor.addEventListener('keyup', (event) => this.press(event), { signal });
    }
  }

  trigger(): Promise<OpenedApp<unknown>> {
    return this.show(false);
  }

  unregister(): void {
    clearTimeout(this.hoverTimer);
    this.listening.abort();
  }

  private async show(byHover: boolean): Promise<OpenedApp<unknown>> {
    const info = await this.popup.info();
    if (!info) return undefined;
    const opened = await this.manager.associates.open({
      ...info,
      ownerId: untracked(() => this.manager.getAppRefFromElement(this.anchor))?.appId,
      area: 'Popup',
      anchor: this.alignTo,
      keepFocus: byHover,
    });
    if (opened && opened !== this.open) this.follow(opened, byHover);
    return opened;
  }

  private follow(opened: AppRef, byHover: boolean): void {
    const { closeKeysInPopup, onClose, onCreate, prohibitClose } = this.popup;
    this.open = opened;
    this.hoveredSince = byHover ? Date.now() : undefined;
    if (prohibitClose) this.manager.closing.prohibitions.set(opened.appId, prohibitClose);
    opened.elementRef.nativeElement.addEventListener('keyup', (event) => {
      // Escape closes the popups of the window one by one, in the order of their use.
      if (event.key !== 'Escape' && hasKey(closeKeysInPopup, event)) this.close(opened);
    });
    const watch = byHover ? setInterval(() => this.closeWhenLeft(opened), hoverCheckMs) : undefined;
    opened.onClose(() => {
      clearInterval(watch);
      this.open = undefined;
      onClose?.();
    });
    onCreate?.(opened);
  }

  private showLogged(byHover = false): void {
    this.show(byHover).catch((error: unknown) => log.reason('Resolve promise for popup info', error)());
  }

  private click(event: MouseEvent): void {
    clearTimeout(this.hoverTimer);
    const { doubleClickAction, openOnClick, openOnHover, stayOpenAfterClick } = this.popup;
    const primary = event.type === 'click';
    // A finger can't hover.
    const tapped = openOnHover && untracked(this.manager.viewPortInfo).smallOrPrint;
    if (primary && !openOnClick && !tapped) return;
    event.preventDefault();
    event.stopPropagation();
    const { hoveredSince, open } = this;
    if (!open) {
      this.showLogged();
      return;
    }
    this.hoveredSince = undefined;
    // Whoever double-clicks everything wants to see it open.
    if (primary && (doubleClickAction?.() || event.detail > 1)) return;
    const meantToOpen = hoveredSince !== undefined && Date.now() - hoveredSince < clickAfterHoverMs;
    if (!meantToOpen && !stayOpenAfterClick) this.close(open);
  }

  private enter(event: PointerEvent): void {
    // What comes to light below a mouse that has just been pressed was not pointed at.
    if (event.pointerType !== 'mouse' || this.open || wasPressedAt(event)) return;
    this.hoverTimer = setTimeout(
      () => this.showLogged(true),
      this.popup.hoverOpenTimeout ?? defaultHoverOpenMs,
    );
  }

  private press(event: KeyboardEvent): void {
    const { closeKeysInAnchor, openKeys } = this.popup;
    const closes = this.open && hasKey(closeKeysInAnchor, event);
    const opens = !this.open && openKeys && (!openKeys.length || hasKey(openKeys, event));
    if (!closes && !opens) return;
    event.preventDefault();
    event.stopPropagation();
    if (closes) this.close(this.open);
    else this.showLogged();
  }

  /** The mouse may go on into the popup, and into others that were opened from there. */
  private closeWhenLeft(popup: AppRef): void {
    if (this.hoveredSince === undefined || this.anchor.matches(':hover')) return;
    const innermost = [...document.querySelectorAll<HTMLElement>(':hover')].at(-1);
    // Menus of the popup lie beside it, and whoever fills in a form needs no mouse.
    const typing = document.activeElement?.closest('input, textarea, form');
    if (innermost?.closest('.cdk-overlay-container')) return;
    if (typing && popup.elementRef.nativeElement.contains(typing)) return;
    const { store } = this.manager.state;
    const inside = untracked(() => {
      const app = this.manager.getAppRefFromElement(innermost);
      return !!app && store.getAppWithAssociated(app.appId).some(({ id }) => id === popup.appId);
    });
    if (!inside) this.close(popup);
  }

  private close(popup: AppRef | undefined): void {
    popup?.closeByUser();
  }
}

function hasKey(keys: readonly string[] | undefined, { key }: KeyboardEvent): boolean {
  return !!keys?.some((name) => name === key || name.toLowerCase() === key.toLowerCase());
}
