import type { AreaType } from '../../contract/view-port';

const floats: ReadonlySet<AreaType> = new Set(['Popup', 'PopupImportant', 'Navigation']);

/** While something fills the screen, such as a video, what floats has to be lifted over it. */
export function keepAboveFullScreen(element: HTMLElement, area: AreaType, shown: boolean): void {
  const filling = document.fullscreenElement;
  const lifted = shown && floats.has(area) && !!filling && !filling.contains(element);
  if (lifted === element.hasAttribute('popover')) return;
  if (lifted) {
    element.popover = 'manual';
    element.showPopover();
  } else {
    element.popover = null;
  }
}
