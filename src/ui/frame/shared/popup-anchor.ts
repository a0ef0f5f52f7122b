import {
  computed,
  Directive,
  ElementRef,
  effect,
  inject,
  input,
  type OutputEmitterRef,
  output,
  type Signal,
  signal,
  untracked,
} from '@angular/core';
import { type AnchoredPopup, LayoutManager, type PopupTrigger } from '../contract/layout';
import type { PopupSettings } from '../contract/popup';

/** Declares in a template which popup an element opens, and how: `<button [clickPopup]="card">`. */
@Directive({
  selector: '[hoverPopup], [clickPopup], [clickAndHoverPopup], [keyPopup]',
  host: {
    '[attr.aria-haspopup]': `isControl() ? 'dialog' : null`,
    '[attr.aria-expanded]': 'isControl() ? isOpen() : null',
  },
})
export class PopupAnchorDirective {
  readonly hoverPopup = input<PopupSettings>();
  readonly clickPopup = input<PopupSettings>();
  /** In place of the two above. */
  readonly clickAndHoverPopup = input<PopupSettings>();
  /** Opens with `openKeys`, or with any key. */
  readonly keyPopup = input<PopupSettings>();
  /** What the popup lines up with, if not the element itself. */
  readonly anchorElement = input<HTMLElement>();

  readonly onClickPopupTriggerAvailable = output<PopupTrigger>();
  readonly onKeyPopupTriggerAvailable = output<PopupTrigger>();

  private readonly hover = computed(() => (this.clickAndHoverPopup() ? undefined : this.hoverPopup()));
  private readonly click = computed(() => (this.clickAndHoverPopup() ? undefined : this.clickPopup()));
  /** What only opens below a resting pointer is no control to anybody else. */
  protected readonly isControl = computed(() => {
    const hover = this.hover();
    return !!(this.clickAndHoverPopup() || this.click() || this.keyPopup() || (hover && !hover.disableClick));
  });
  protected readonly isOpen = signal(false);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly layout = inject(LayoutManager);

  constructor() {
    const { onClickPopupTriggerAvailable: clickTrigger, onKeyPopupTriggerAvailable: keyTrigger } = this;
    this.register(this.click, clickTrigger, () => ({ openOnClick: true }));
    this.register(this.clickAndHoverPopup, clickTrigger, () => ({ openOnHover: true, openOnClick: true }));
    this.register(this.hover, clickTrigger, ({ disableClick }) => ({
      openOnHover: true,
      openOnClick: !disableClick,
    }));
    this.register(this.keyPopup, keyTrigger, ({ openKeys = [] }) => ({ openKeys }));
  }

  /** New settings take effect without a new registration, which would forget an open popup. */
  private register(
    settings: Signal<PopupSettings | undefined>,
    available: OutputEmitterRef<PopupTrigger>,
    opening: (settings: PopupSettings) => Partial<AnchoredPopup>,
  ): void {
    const isSet = computed(() => !!settings());
    const now = () => untracked(settings);
    effect((onCleanup) => {
      const alignTo = this.anchorElement();
      const first = isSet() && now();
      if (!first) return;
      const popup: AnchoredPopup = {
        ...first,
        ...opening(first),
        info: () => now()?.info(),
        prohibitClose: () => now()?.prohibitClose?.() ?? false,
        doubleClickAction: () => now()?.doubleClickAction?.() ?? false,
        onCreate: (opened) => {
          this.isOpen.set(true);
          now()?.onCreate?.(opened);
        },
        onClose: () => {
          this.isOpen.set(false);
          now()?.onClose?.();
        },
      };
      const trigger = untracked(() => this.layout.openPopupOn(this.element, popup, alignTo));
      available.emit(trigger);
      onCleanup(() => trigger.unregister());
    });
  }
}
