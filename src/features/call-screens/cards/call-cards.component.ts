import { Component, computed, DestroyRef, effect, inject, signal, untracked } from '@angular/core';
import { ConferenceCallHelper } from '#features/calls/contract/call-model';
import { displayedHere } from '#features/notifications/shared/displayed-here';
import { FitWindowDirective } from '#features/notifications/shared/fit-window';
import { NotificationToastsComponent } from '#features/notifications/shared/notification-toasts';
import { WindowHelper } from '#foundation/contract/windows';
import { AppRef } from '#ui/frame/contract/layout';
import { CallPlaces, isRunning } from '../shared/call-places';
import { CallPillComponent } from './call-pill.component';
import { DraggableCallsComponent } from './draggable-calls.component';
import { makeWay } from './make-way';

/** In pixels, with a margin above and below. */
const pillRoom = 60;
const leftAfterMsecs = 700;

/** The user's calls, over whatever else is on the screen. */
@Component({
  selector: 'call-cards',
  imports: [CallPillComponent, DraggableCallsComponent, FitWindowDirective, NotificationToastsComponent],
  host: {
    '[class.alone]': 'alone',
    '[class.small]': 'app.viewPortInfo().small',
    '[style.--taken.px]': 'taken()',
  },
  template: `
    <div fitWindow tour-step="general.events" [hidden]="places.inSideBar()" (pointerenter)="isUsed(true)" (pointerleave)="isUsed(false)">
      @if (!places.inSideBar()) {
        <draggable-calls floating [calls]="single()" [conferences]="conferences()" [disabled]="alone" [steady]="steady()" />
      }
      @if (pill(); as call) { <call-pill [call]="call" /> }
      <notification-toasts />
    </div>
  `,
  styles: `
    /* What lies between the cards stays in reach, and so do the tabs, the title row of an app with its buttons, and what stands at the bottom of small windows. */
    :host { --above: 8.25rem; --below: var(--space-4); --window: calc(100vh - var(--taken)); --room: calc(var(--window) - var(--above) - var(--below) - var(--space-4)); display: block; padding-top: var(--above); pointer-events: none; }
    :host(.small) { --above: 6rem; --below: 5rem; }
    /* With a phone held across, what one needs in a call comes first. */
    @media (height < 30rem) { :host(:not(.small)) { --above: 3rem; --below: 0px; } }
    /* With room for the shadows. */
    div { display: flex; flex-direction: column; align-items: end; gap: var(--space-3); box-sizing: border-box; width: fit-content; max-width: 100%; max-height: calc(var(--window) - var(--above) - var(--below) + 3rem); margin-inline-start: auto; padding: var(--space-4) var(--space-4) 3rem var(--space-6); overflow: hidden auto; }
    :host(.small) div { padding-inline-start: var(--space-4); }
    div[hidden] { display: none; }
    /* The window takes this size. */
    :host(.alone) { padding: 0; }
    :host(.alone) div { --room: none; width: max-content; max-width: none; max-height: none; padding: var(--space-2); }
    div > * { pointer-events: auto; max-width: 100%; }
    notification-toasts { flex: none; }
    call-pill { position: absolute; inset: 4.25rem var(--space-4) auto; }
  `,
})
export class CallCardsComponent {
  protected readonly app = inject(AppRef);
  protected readonly places = inject(CallPlaces);
  /** In the notification window there is nothing else. */
  protected readonly alone = WindowHelper.inWindow('Notification');
  /** By a phone's own bars, above and below. */
  protected readonly taken = computed(() => {
    const { top = 0 } = this.app.layoutInfo().calculatedSpace ?? {};
    return top + (this.app.viewPortInfo().safeAreaInsets?.bottom ?? 0);
  });
  private readonly displayed = displayedHere();
  private readonly current = computed(() =>
    this.displayed().calls.filter((call) => this.places.placeOf(call) === 'Card'),
  );
  private readonly pointedAt = signal(false);
  /** As long as the mouse is there, nothing moves away from under it. */
  protected readonly steady = computed(
    () => this.pointedAt() && this.current().some(({ state }) => state !== 'Ended'),
  );
  private readonly shown = this.places.keepUsed(this.current, 'Card', this.steady);
  protected readonly single = computed(() => this.shown().filter(({ conferenceId }) => !conferenceId));
  protected readonly conferences = computed(() => [
    ...ConferenceCallHelper.filterConferenceCalls(this.shown()),
  ]);
  /** The top bar of a small window has no room for it. */
  protected readonly pill = computed(() => {
    const hasRoom = !this.places.onScreen()?.length && this.app.viewPortInfo().small;
    return hasRoom ? this.places.inLine() : undefined;
  });

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{}], transparent: true, preventAppFocus: true });
    effect(() => this.app.layoutManager.keepFreeBelowTopBar(this.pill() ? pillRoom : 0));
    effect(() => {
      const { small, windowHeight } = this.app.viewPortInfo();
      const around = small ? 208 : 180;
      if (!this.alone && !this.places.inSideBar()) this.places.room.set(windowHeight - this.taken() - around);
    });
    this.makeWayInSmallWindows();
    if (!this.alone) makeWay(this.current);
    // The next talk begins with all that can be done in it.
    effect(() => {
      if (!this.places.calls().some(isRunning)) this.places.minimized.set(false);
    });
    inject(DestroyRef).onDestroy(() => clearTimeout(this.leaving));
  }

  private leaving?: ReturnType<typeof setTimeout>;

  /** On the way from one card to the next, the mouse is beside both. */
  protected isUsed(pointedAt: boolean): void {
    clearTimeout(this.leaving);
    this.leaving = setTimeout(() => this.pointedAt.set(pointedAt), pointedAt ? 0 : leftAfterMsecs);
  }

  /** There, a card would lie over whatever the user turns to. */
  private makeWayInSmallWindows(): void {
    const layout = this.app.layoutManager;
    const place = computed(() => (layout.areaVisible('Navigation') ? 'menu' : layout.centerAppRef()));
    let before = untracked(place);
    effect(() => {
      if (place() === before) return;
      before = place();
      untracked(() => {
        if (layout.smallLayout() && this.places.calls().some(isRunning)) this.places.minimized.set(true);
      });
    });
  }
}
