import type { AppRef, AppType } from '../contract/layout';
import type { DropdownOption } from '../contract/popup';
import type { ButtonsDropdownPopupComponent } from './buttons-dropdown-popup.component';

export interface Dropdown<T> {
  /** What is chosen, for screen readers. */
  readonly name: string;
  readonly options: readonly DropdownOption<T>[];
  readonly selectedOption?: T;
  /** Offers to choose nothing. */
  readonly noSelectionText?: string;
  /** A grid shows icons only. */
  readonly form?: 'list' | 'grid';
}

export const dropdownApp: AppType<unknown, ButtonsDropdownPopupComponent> = {
  name: 'ButtonsDropdownPopupComponent',
  load: () => import('./buttons-dropdown-popup.component').then((file) => file.ButtonsDropdownPopupComponent),
};

/** Lets the user choose from a few options below a button, which also closes them; nothing when none was chosen. */
export async function openDropdown<T>(
  owner: AppRef,
  anchor: HTMLElement,
  dropdown: Dropdown<T>,
): Promise<{ readonly value: T | undefined } | undefined> {
  // Also tells that a double click is to leave the list open.
  anchor.ariaHasPopup = 'listbox';
  const open = owner.getAssociateAppRef('dropdown');
  open?.close();
  const popup = !open && (await owner.openAssociatePopup(anchor, 'dropdown', dropdownApp));
  if (!popup) return undefined;
  return new Promise((resolve) => {
    popup.onClose(() => resolve(undefined));
    popup.instance.show(dropdown as Dropdown<unknown>, (value) => {
      resolve({ value: value as T | undefined });
      popup.close();
      anchor.focus();
    });
  });
}
