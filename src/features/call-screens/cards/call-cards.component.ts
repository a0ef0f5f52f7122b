import { Component, computed, type ElementRef, effect, inject, untracked, viewChild } from '@angular/core';
import { displayedHere } from '#features/notifications/shared/displayed-here';
import { FitWindowDirective } from '#features/notifications/shared/fit-window';
import { WindowHelper } from '#foundation/contract/windows';
import { AppRef } from '#ui/frame/contract/layout';
import { rem } from '#ui/widgets/media';
import { OpenPanels } from '../panels/open-panels';
import { CallPlaces, isRunning } from '../places/call-places';
import { besideField } from './beside-field';
import { CallColumnComponent } from './call-column.component';
import { CallPillComponent } from './call-pill.component';
import { keepsPopupsAside } from './makes-way';

/** In pixels, with a margin above and below. */
const pillRoom = 60;
/** In rem, with the room beside it. */
const columnWidth = 23.25;

/** The user's calls, over whatever else is on the screen. */
@Component({
  selector: 'call-cards',
  imports: [CallColumnComponent, CallPillComponent, FitWindowDirective],
  host: {
    '[class.alone]': 'alone',
    '[class.small]': 'app.viewPortInfo().small',
    '[class.beside-screen]': '!!places.onScreen()?.length',
    '[class.with-pill]': '!!pill()',
    '[class.with-panel]': 'hasPanel()',
    '[style.--taken.px]': 'taken()',
  },
  template: `
    <div
      fitWindow
      #all
      class="all"
      tour-step="general.events"
      [hidden]="places.inSideBar()"
      [style.padding-top.px]="free().above"
      [style.padding-bottom.px]="free().below"
    >
      @if (alone && pill(); as call) { <call-pill [call]="call" /> }
      <call-column floating [free]="alone" [showsCalls]="!places.inSideBar()" [together]="!!places.onScreen()?.length" />
    </div>
    @if (!alone && pill(); as call) { <call-pill [call]="call" /> }
  `,
  styles: `
    /* What lies between the cards stays in reach, and so do the tabs, the title row of an app with its buttons, and the box to write in with the bar of small windows. */
    :host { --above: 9rem; --below: 4.5rem; display: block; pointer-events: none; }
    :host(.small) { --above: 7.25rem; --below: 9.5rem; }
    /* With a phone held across, what one needs in a call comes first. */
    @media (height <= 30rem) {
      :host { --above: 3rem; --below: 0px; }
      /* The bars of small windows, which are as high in larger letters. */
      :host(.small) { --above: calc(var(--top-bar) + 4px); --below: calc(var(--bottom-bar) + 8px); }
      :host(.with-pill) { --above: 7rem; }
      /* "Hang up" of the large view stands there. */
      :host(.beside-screen) { --below: 8.5rem; }
      /* And whom one talks to at the left. */
      :host(.beside-screen) .all { max-width: 60%; }
    }
    /* A line has to do, but for what the user has opened with it. */
    @media (height <= 22rem) { :host(.small:not(.beside-screen, .with-panel)) { --below: calc(var(--bottom-bar) + 8px + 1.5rem); } }
    .all { position: fixed; inset: calc(var(--above) + var(--taken)) var(--space-4) calc(var(--below) + env(safe-area-inset-bottom)) auto; box-sizing: border-box; width: min(22.5rem, 100% - 2 * var(--space-4)); }
    .all[hidden] { display: none; }
    call-column { --edge: 48px; }
    :host(.small) call-column { --side: var(--space-4); }
    /* The window takes this size. */
    :host(.alone) .all { display: flex; flex-direction: column; gap: var(--space-2); position: static; width: max-content; padding: var(--space-2); }
    :host(.alone) .all:has(> .from-below) { flex-direction: column-reverse; position: fixed; inset: auto auto 0 0; }
    call-pill { position: absolute; inset: 4.25rem var(--space-4) auto; pointer-events: auto; }
    :host(.alone) call-pill { position: static; width: 22.5rem; }
  `,
})
export class CallCardsComponent {
  protected readonly app = inject(AppRef);
  protected readonly places = inject(CallPlaces);
  private readonly panels = inject(OpenPanels);
  /** In the notification window there is nothing else. */
  protected readonly alone = WindowHelper.inWindow('Notification');
  /** By a phone's own bars, above and below. */
  protected readonly taken = computed(() => this.app.layoutInfo().calculatedSpace?.top ?? 0);
  private readonly all = viewChild.required<ElementRef<HTMLElement>>('all');
  protected readonly free = besideField(() => this.all().nativeElement);
  private readonly column = viewChild.required(CallColumnComponent);
  private readonly displayed = displayedHere();
  /** The top bar of a small window has no room for it. */
  protected readonly pill = computed(() => {
    const hasRoom = !this.places.onScreen()?.length && this.app.viewPortInfo().small;
    const call = hasRoom ? this.places.inLine() : undefined;
    // Where the user works, they may see the call anyway.
    const isSeen = this.alone && !this.displayed().calls.some(({ callId }) => callId === call?.callId);
    return isSeen ? undefined : call;
  });

  protected readonly hasPanel = computed(() =>
    this.places.cardsOf(this.places.calls()).some((card) => this.panels.isOpen(card)),
  );

  constructor() {
    const { app, places } = this;
    const keepsAside = keepsPopupsAside(() => !places.inSideBar() && this.column().list.calls().length > 0);
    effect(() => {
      const isBeside = keepsAside() && !app.viewPortInfo().small && !this.alone;
      app.setLayoutingPreferences({
        sizes: [{}],
        transparent: true,
        preventAppFocus: true,
        besidePopups: isBeside && columnWidth * rem(),
      });
    });
    effect(() => app.layoutManager.keepFreeAtTop(this.pill() && !this.alone ? pillRoom : 0));
    this.makeWay();
    // The next talk begins with all that can be done in it.
    effect(() => {
      const calls = places.calls();
      const rings = calls.some(({ state }) => state === 'Ringing');
      if (!calls.length || (rings && !calls.some(isRunning))) places.minimized.set(false);
    });
  }

  /** A card would lie over what the user turns to in a small window, or opens beside a list. */
  private makeWay(): void {
    const layout = this.app.layoutManager;
    const place = computed(() => {
      if (layout.smallLayout()) return layout.areaVisible('Navigation') ? 'menu' : layout.centerAppRef();
      const [opened, beside] = layout.getCurrentCenterAppRefs();
      return beside && opened;
    });
    const { calls, minimized } = this.places;
    let before = untracked(place);
    let isAway = false;
    effect(() => {
      if (place() === before) return;
      before = place();
      untracked(() => {
        if (!before && isAway) minimized.set(false);
        const goes = !!before && !minimized() && calls().some(isRunning);
        if (goes) minimized.set(true);
        isAway = !!before && (isAway || goes);
      });
    });
  }
}
