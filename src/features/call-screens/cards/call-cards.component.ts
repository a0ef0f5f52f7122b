import { Component, computed, effect, inject, untracked } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { displayedHere } from '#features/notifications/shared/displayed-here';
import { FitWindowDirective } from '#features/notifications/shared/fit-window';
import { NotificationToastsComponent } from '#features/notifications/shared/notification-toasts';
import { exampleCallId } from '#features/tour/shared/examples';
import { WindowHelper } from '#foundation/contract/windows';
import { AppRef } from '#ui/frame/contract/layout';
import { notificationAreaApp } from '../contract/apps';
import { CallControlMenu } from '../shared/call-control-menu';
import { isRunning, ownCalls } from '../shared/own-calls';
import { CallPillComponent } from './call-pill.component';
import { DraggableCallsComponent } from './draggable-calls.component';

/** In pixels, with a margin above and below. */
const pillRoom = 60;

/** The user's calls, over whatever else is on the screen. */
@Component({
  selector: 'call-cards',
  imports: [CallPillComponent, DraggableCallsComponent, FitWindowDirective, NotificationToastsComponent],
  host: { '[class.alone]': 'alone' },
  template: `
    <div fitWindow tour-step="general.events" [hidden]="inSideBar()">
      <draggable-calls floating [calls]="shown()" [conferences]="conferences()" [disabled]="alone" />
      @if (pill(); as call) { <call-pill [call]="call" /> }
      <notification-toasts />
    </div>
  `,
  styles: `
    /* What lies between the cards stays in reach. */
    :host { display: block; padding: 4.25rem var(--space-4) 0; pointer-events: none; }
    div { display: grid; grid-template-columns: minmax(0, 1fr); justify-items: end; gap: var(--space-3); width: fit-content; max-width: 100%; margin-inline-start: auto; }
    div:has(> call-pill) { width: auto; }
    div[hidden] { display: none; }
    /* The window takes this size, with room for the shadows. */
    :host(.alone) { padding: 0; }
    :host(.alone) div { width: max-content; padding: var(--space-2); }
    div > * { pointer-events: auto; max-width: 100%; }
    call-pill { width: 100%; }
  `,
})
export class CallCardsComponent {
  private readonly app = inject(AppRef);
  private readonly actions = inject(CallControlMenu);
  private readonly all = ownCalls();
  /** Over the call screen, nothing but what waits for an answer may cover its buttons. */
  private readonly calls = computed(() => {
    const onScreen = this.actions.onScreen();
    return this.all().filter(
      ({ callId, state }) => !onScreen.length || (state === 'Ringing' && !onScreen.includes(callId)),
    );
  });
  /** In the notification window there is nothing else. */
  protected readonly alone = WindowHelper.inWindow('Notification');
  /** The user has them beside the center instead. */
  protected readonly inSideBar = computed(() =>
    this.app.layoutManager.getAppRefsByType(notificationAreaApp).some((area) => area.layoutInfo().visible),
  );
  private readonly displayed = displayedHere();
  protected readonly shown = computed(() => {
    const displayed = this.displayed().calls;
    const ids = displayed.map(({ callId }) => callId);
    return [
      ...this.calls().filter(
        (call) =>
          ids.includes(call.callId) && !call.conferenceId && !(this.actions.minimized() && isRunning(call)),
      ),
      ...displayed.filter(({ callId }) => callId === exampleCallId),
    ];
  });
  protected readonly conferences = computed(() => {
    const isElsewhere = (call: Call) =>
      this.actions.minimized() || this.actions.onScreen().includes(call.callId);
    return [...this.displayed().conferences].filter(([, calls]) => !calls.some(isElsewhere));
  });
  /** The top bar of a small window has no room for it. */
  protected readonly pill = computed(() => {
    const hasRoom = this.actions.minimized() && !this.actions.onScreen().length;
    return hasRoom && this.app.viewPortInfo().small ? this.calls().find(isRunning) : undefined;
  });

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{}], transparent: true, preventAppFocus: true });
    effect(() => this.app.layoutManager.keepFreeBelowTopBar(this.pill() ? pillRoom : 0));
    this.makeWayInSmallWindows();
    // The next talk begins with all that can be done in it.
    effect(() => {
      if (!this.all().some(isRunning)) this.actions.minimized.set(false);
    });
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
        if (layout.smallLayout() && this.all().some(isRunning)) this.actions.minimized.set(true);
      });
    });
  }
}
