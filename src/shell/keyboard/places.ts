import { FocusHelper } from '#ui/frame/shared/focus-helper';

const { isTextField } = FocusHelper;

/** Whatever shows a call marks itself as `data-call`. */
export const notices = '[data-call], [role=status], [role=alert]';
export const menus = '.cdk-overlay-container';
export const popups = '[data-area^=Popup], [data-area=Navigation]';
/** What lies above the page or comes by itself: whoever is there uses that, and not the page. */
export const fronts = `${notices}, ${popups}, ${menus}`;
export const frontOf = (element: Element | null | undefined) =>
  element?.closest<HTMLElement>(fronts) ?? undefined;
/** Somebody fills them in, and hands them over at the end. */
export const forms = 'form:has([type=submit])';

/** They say what they are, and no key does anything there. */
const roles = 'alertdialog dialog grid group list listbox main menu navigation region search tabpanel'.split(
  ' ',
);
const parts = [notices, popups, 'table', ...roles.map((role) => `[role=${role}]`)].join();

/** Where one reads, keys only scroll. */
export const texts = '[role=main], [role=article]';

export const canTake = (element: HTMLElement) =>
  element.isConnected && element.checkVisibility() && !element.matches(':disabled, [inert] *');

/** Only we lead the keyboard there; to a mouse, it is the space between the controls. */
export const isSpace = (element: HTMLElement) => element.tabIndex < 0 && element.matches(parts);

/** The mouse on these buttons leaves the keyboard where it was. */
export const isAside = (target: Element) => !!target.closest('button')?.closest(notices);

/** Whoever writes goes on after a click on these, too; only another contact or tab tells that one is elsewhere by now. */
export function isBeside({ button, target }: MouseEvent, used: Element): boolean {
  const pressed = (target as Element).closest('button');
  if (!pressed || (!button && pressed.matches('.row-main, [role=tab]'))) return false;
  // What is filled in there goes on.
  const filled = pressed.closest(`${forms}, ${popups}`);
  if (filled && !filled.contains(used)) return false;
  // All around a message, but no button of a form or a list.
  const bar = pressed.closest('[data-area$=Bar]');
  const isOutside = used.matches('[contenteditable=true]') || (!!bar && !bar.contains(used));
  return isOutside && (isTextField(used) || !!used.closest(popups));
}

/** It gives the keyboard back. */
export function closeMenu(): void {
  const options = { key: 'Escape', keyCode: 27, bubbles: true, cancelable: true };
  const entry = document.activeElement?.closest(`${menus} [role^=menuitem]`);
  entry?.dispatchEvent(new KeyboardEvent('keydown', options));
}

/** "Save" of a note ends its words; "Answer" of another call doesn't. */
export const isOwnButton = (target: Element, field: Element) =>
  !!field.closest('form, [role=group]')?.contains(target);

export const wordsIn = (field: HTMLElement | null | undefined) =>
  (field as HTMLTextAreaElement | undefined)?.value;

export const writes = (target: Element) => isTextField(target) || !!target.closest('[contenteditable=true]');

/** The innermost first. Of a folded app, only the title is in sight. */
export function partsAround(element: HTMLElement): readonly HTMLElement[] {
  const around: HTMLElement[] = [];
  const outward = (from: Element) => from.parentElement?.closest<HTMLElement>(parts);
  for (let part = outward(element); part; part = outward(part)) around.push(part);
  const { appId } = element.closest<HTMLElement>('[data-app-id]')?.dataset ?? {};
  const ofApp = ['.app[role]', '.titlebar'].flatMap((kind) => [
    ...document.querySelectorAll<HTMLElement>(`${kind}[data-app-id="${appId}"]`),
  ]);
  return [...around, ...ofApp];
}
