import {
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  linkedSignal,
  untracked,
  viewChild,
} from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { isOwnMove, isPressed } from '#ui/widgets/aim';
import { arrive } from '#ui/widgets/arrive';
import { rem } from '#ui/widgets/media';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallPlaces } from '../shared/call-places';
import { sizes } from '../shared/card-list';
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
  private readonly column = viewChild.required(CallColumnComponent);
  private readonly calls = computed(() => this.column().list.calls());
  protected readonly isEmpty = computed(() => !this.calls().length && !this.column().toasts().cards().length);
  private readonly app = inject(AppRef);
  /** Beside other lists, it is as high as there is room for. */
  private readonly wanted = computed(() => {
    const { windowHeight } = this.app.viewPortInfo();
    const calls = this.calls();
    if (!calls.length) return [this.isEmpty() ? emptyHeight : messageShare * windowHeight];
    const cards = this.places.cardsOf(calls);
    const { line, lowLine, large, tools, gap } = sizes;
    const [one, others] = [Math.min(1, cards.length - 1), Math.min(2, cards.length - 1)];
    const lines = cards.some((card) => this.places.isOpen(card)) ? line + panelHeight : line;
    // Whoever calls comes before other lists, but not before the people who may help, or the talk in the large view.
    const isModest = !!this.places.onScreen()?.length || this.app.area() === 'LeftBar';
    const rows = isModest ? [1, 2] : [1, 2, 3, 4, 5, 6];
    const heights = [
      ...(isModest ? [lines, large].map((top) => top + one * (gap + line)) : []),
      ...rows.map((count) => large + count * tools + others * (gap + (isModest ? lowLine : line))),
    ].map((height) => height * rem() + margins);
    return [...heights, Math.max(callShare * windowHeight, heights.at(-1)!)];
  });
  private readonly height = computed(() => this.app.layoutInfo().calculatedSpace?.height);
  /** Others don't change it under the pointer, but where it would be too low: the lines would move with its lower end. */
  private readonly heights = linkedSignal<
    { readonly now: readonly number[]; readonly count: number; readonly steady: boolean },
    readonly number[]
  >({
    source: () => ({
      now: this.wanted(),
      count: this.places.cardsOf(this.calls()).length,
      steady: this.column().list.steady() && !isPressed(),
    }),
    computation: ({ now, count, steady }, last) => {
      const height = steady && (last?.source.steady ? last.value.at(-1) : untracked(this.height));
      if (!height || height < now[0]!) return now;
      // Below the large card, whoever else calls has room at the expense of the people there.
      const isBelow = this.app.area() === 'LeftBar' && untracked(() => this.column().list.isPointedAtTop);
      const more = isBelow ? Math.max(0, count - (last?.source.count ?? count)) : 0;
      const isGrown = last?.source.steady && last.value.length === 1;
      if (more || isGrown) return [height + more * (sizes.gap + sizes.lowLine) * rem()];
      // It gives way to what the user opens beside it. A height that would fill all of the room isn't taken.
      return [...now.filter((other) => other < height - 1), height - 1, height];
    },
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
    // A click that was aimed at somebody doesn't reach whom a call or a message has moved there.
    effect(() => {
      if (!this.height() || isOwnMove()) return;
      const others = untracked(() =>
        app.layoutManager.getAllAppRefs().filter((other) => other !== app && other.area() === app.area()),
      );
      others.flatMap((other) => other.elements()).forEach(arrive);
    });
  }
}
