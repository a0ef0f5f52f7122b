import type { AnchoredPopup } from './layout';

/** The popup that an element opens. */
export interface PopupSettings extends Omit<AnchoredPopup, 'openOnHover' | 'openOnClick'> {
  /** A hover popup does not open by a click as well. */
  readonly disableClick?: boolean;
}

export interface DropdownOption<T> {
  readonly value: T;
  /** A ready text, or the key of one. */
  readonly label?: string;
  readonly labelKey?: string;
  readonly iconCssClass?: string;
  readonly subLabel?: string;
  readonly subIconCssClass?: string;
  readonly disabled?: boolean;
  /** Of a sentence that explains the option to whoever points at it. */
  readonly hintKey?: string;
  /** Explains the option to whoever hesitates. */
  readonly hoverPopup?: PopupSettings;
}
