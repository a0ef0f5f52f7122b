/** Blue confirms, red destroys. */
export type AccordionButtonStyle = 'Default' | 'Blue' | 'Red';

/** A button as data, so that a bar of them can follow the state of a screen. Names are keys of texts, or texts. */
export interface ButtonInfo {
  readonly labelKey?: string;
  readonly label?: string;
  /** Says more than the name, to whoever points at the button. */
  readonly labelDescriptionKey?: string;
  readonly labelDescription?: string;
  readonly icon: string;
  /** Without it, the button only shows something. */
  readonly onClick?: (event: Event) => void;
  readonly processing?: () => boolean;
  readonly disabled?: () => boolean;
  readonly buttonStyle?: AccordionButtonStyle;
}
