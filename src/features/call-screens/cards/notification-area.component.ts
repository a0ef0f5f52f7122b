import { Component, computed, DestroyRef, effect, inject, viewChild } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { rem } from '#ui/widgets/media';
import { TranslatePipe } from '#ui/widgets/translate';
import { OpenPanels } from '../panels/open-panels';
import { CallPlaces } from '../places/call-places';
import { sizes } from '../places/card-room';
import { CallColumnComponent } from './call-column.component';
import { keepsPopupsAside } from './makes-way';

/** Above and below what the column holds, in pixels. */
const margins = 16;
/** When there is nothing but a sentence. */
const emptyHeight = 32;
/** In rem, as there is room; or else whatever there is. */
const widths = [21.25, 17.5, 0];
/** In rem, for what is open with a call. */
const panelHeight = 12;
/** Of the window's height, beside other lists. */
const [callShare, messageShare] = [9 / 16, 3 / 8];

/** Calls and notifications in a place of their own, for whoever wants nothing to lie over their work. */
@Component({
  selector: 'notification-area',
  imports: [CallColumnComponent, TranslatePipe],
  host: { 'tour-step': 'general.events' },
  template: `
    <call-column [showsCalls]="places.inSideBar()" />
    @if (isEmpty()) { <p class="muted">{{ 'app.notification.none' | translate }}</p> }
  `,
  styles: `
    :host { box-sizing: border-box; padding: var(--space-2); }
    p { position: absolute; inset: var(--space-2) var(--space-4) auto; }
  `,
})
export class NotificationAreaComponent {
  protected readonly places = inject(CallPlaces);
  private readonly panels = inject(OpenPanels);
  private readonly column = viewChild.required(CallColumnComponent);
  private readonly calls = computed(() => this.column().list.calls());
  protected readonly isEmpty = computed(() => !this.calls().length && !this.column().toasts().cards().length);
  private readonly app = inject(AppRef);
  /** Beside other lists, it is as high as there is room for. */
  private readonly heights = computed(() => {
    const { windowHeight } = this.app.viewPortInfo();
    const calls = this.calls();
    if (!calls.length) return [this.isEmpty() ? emptyHeight : messageShare * windowHeight];
    const cards = this.places.cardsOf(calls);
    const { line, lowLine, large, tools, gap } = sizes;
    const [one, others] = [Math.min(1, cards.length - 1), Math.min(2, cards.length - 1)];
    const lines = cards.some((card) => this.panels.isOpen(card)) ? line + panelHeight : line;
    // Whoever calls comes before other lists, but not before the people who may help, or the talk in the large view.
    const isModest = !!this.places.onScreen()?.length || this.app.area() === 'LeftBar';
    const rows = isModest ? [1, 2] : [1, 2, 3, 4, 5, 6];
    const heights = [
      ...(isModest ? [lines, large].map((top) => top + one * (gap + line)) : []),
      ...rows.map((count) => large + count * tools + others * (gap + (isModest ? lowLine : line))),
    ].map((height) => height * rem() + margins);
    return [...heights, Math.max(callShare * windowHeight, heights.at(-1)!)];
  });

  constructor() {
    const { app } = this;
    const keepsAside = keepsPopupsAside(() => this.calls().length > 0);
    app.setTitle('app.notification', undefined, 'icon-bell');
    app.setLayoutingImportance(500);
    // The menu lies over the left side bar, and whoever calls, or talks, has to be in sight meanwhile.
    const isCovered = computed(
      () =>
        app.area() === 'LeftBar' &&
        app.layoutManager.areaVisible('Navigation') &&
        this.places.calls().length > 0,
    );
    effect(() => this.places.inSideBar.set(app.layoutInfo().visible && !isCovered()));
    inject(DestroyRef).onDestroy(() => this.places.inSideBar.set(false));
    // Some may be below the edge.
    effect(() => {
      const count = this.places.cardsOf(this.calls()).length;
      app.setAppNotificationInfo(false, count > 1 ? count : undefined);
    });
    effect(() =>
      app.setLayoutingPreferences({
        sizes: widths.flatMap((width) => this.heights().map((height) => ({ width: width * rem(), height }))),
        maxHeight: this.heights().at(-1),
        stretchable: true,
        disableScroll: true,
        minimized: this.calls().length > 0 ? false : undefined,
        besidePopups: keepsAside(),
      }),
    );
  }
}
