import type { AppRef, AppType } from '../contract/layout';
import type { ButtonsDropdownPopupComponent } from './buttons-dropdown-popup.component';
import type { PopupSettings } from './popup-anchor';

export interface DropdownOption<T> {
  readonly value: T;
  /** A ready text, or the key of one. */
  readonly label?: string;
  readonly labelKey?: string;
  readonly iconCssClass?: string;
  readonly subLabel?: string;
  readonly subIconCssClass?: string;
  readonly disabled?: boolean;
  /** Explains the option to whoever hesitates. */
  readonly hoverPopup?: PopupSettings;
}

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
