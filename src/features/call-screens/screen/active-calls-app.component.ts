import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  DestroyRef,
  ElementRef,
  effect,
  inject,
  signal,
  untracked,
  ViewContainerRef,
  viewChild,
} from '@angular/core';
import { ConferenceCallHelper } from '#features/calls/contract/call-model';
import { dialApp } from '#features/people/contract/apps';
import { GlobalSearchService } from '#features/people/contract/search';
import { EqualityHelper } from '#foundation/contract/equality';
import { WindowHelper } from '#foundation/contract/windows';
import { type AppHooks, AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { ActiveCallInfoDisplayComponent } from '../active-call-info-display.component';
import { isSameConference } from '../conference/other-members';
import { ActiveCallControlsService } from '../contract/active-call-controls';
import type { ActiveCallFilter, ActiveCallsAppSettings } from '../contract/apps';
import { injectCallSigns } from '../facts/call-signs';
import { ActiveCallsListComponent } from '../list/active-calls-list.component';
import { OpenPanels } from '../panels/open-panels';
import { CallPlaces, isRunning } from '../places/call-places';
import { ActiveCallComponent } from '../view/active-call.component';
import { CallSelectionHelper } from './call-selection';
import { closeAfterCalls } from './close-after-calls';

/** The user's calls in a window or tab of their own: one of them large, or all of them. */
@Component({
  selector: 'active-calls-app',
  imports: [
    ActiveCallComponent,
    ActiveCallInfoDisplayComponent,
    ActiveCallsListComponent,
    NgTemplateOutlet,
    TooltipDirective,
    TranslatePipe,
  ],
  host: { class: 'ink', tabindex: '-1', '[class.below-bar]': 'belowBar()' },
  template: `
    <ng-template #tabs>
      @if (canDial) {
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [attr.aria-pressed]="dialling()"
          [text-tooltip]="'activecall.dial' | translate"
          (click)="dialling.set(!dialling())"
        >
          <i class="icon icon-keypad" aria-hidden="true"></i>
        </button>
      }
      @if (count() || seesOthers() || listed()) {
        <button
          class="btn btn-quiet"
          type="button"
          [attr.aria-pressed]="listed()"
          [attr.aria-label]="('activecall.list' | translate) + ' ' + (count() ?? '')"
          (click)="listed.set(!listed())"
        >
          <i class="icon icon-list" aria-hidden="true"></i>{{ count() }}
        </button>
      }
    </ng-template>
    @if (dialling()) {
      <header class="line">
        @if (selectedCall(); as call) { <active-call-info-display class="grow" [call]="call" [signs]="signs" /> }
        <span class="push line"><ng-container *ngTemplateOutlet="tabs" /></span>
      </header>
    } @else if (!listed() && selectedCall(); as call) {
      <active-call [call]="call"><ng-container *ngTemplateOutlet="tabs" /></active-call>
    } @else if (calls().length || listed()) {
      <active-calls-list [own]="calls()" [callFilter]="filter()" (callFilterChange)="setFilter($event)">
        <ng-container *ngTemplateOutlet="tabs" />
      </active-calls-list>
    } @else {
      <header class="line">
        <span class="push line"><ng-container *ngTemplateOutlet="tabs" /></span>
      </header>
      <div class="empty">
        <i class="icon icon-phone" aria-hidden="true"></i>
        <p class="title">{{ 'activecall.none' | translate }}</p>
        <p class="muted">{{ 'activecall.none.hint' | translate }}</p>
        <button class="btn" type="button" (click)="startCall()">{{ 'activecall.dial' | translate }}</button>
      </div>
    }
    <div class="dial" [hidden]="!dialling()"><ng-container #dial /></div>
  `,
  styles: `
    :host(.below-bar) { padding-bottom: 4.5rem; }
    :host { display: grid; box-sizing: border-box; height: 100%; min-height: 0; color: var(--text); background: var(--surface); }
    :host:has(> header) { grid-template-rows: auto minmax(0, 1fr); }
    .empty { align-self: center; }
    header { padding: var(--space-2) var(--space-3) var(--space-2) var(--space-4); }
    .dial { overflow-y: auto; }
  `,
})
export class ActiveCallsAppComponent implements AppHooks {
  private readonly app: AppRef<ActiveCallsAppSettings> = inject(AppRef);
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;
  private readonly controls = inject(ActiveCallControlsService);
  private readonly places = inject(CallPlaces);
  private readonly panels = inject(OpenPanels);
  protected readonly calls = this.panels.keepUsed(
    () => this.places.calls().filter(this.places.isForScreen),
    'Screen',
  );

  private readonly selection = new CallSelectionHelper();
  private readonly selectedId = signal<string | undefined>(undefined);
  protected readonly selectedCall = computed(() =>
    this.calls().find(({ callId }) => callId === this.selectedId()),
  );
  protected readonly listed = signal(false);
  /** Nothing for a single one; a conference is one, however many calls it is made of. */
  protected readonly count = computed(() => {
    const { filterConferenceCalls, isConferenceCall } = ConferenceCallHelper;
    const single = this.calls().filter((call) => !isConferenceCall(call));
    const count = single.length + filterConferenceCalls(this.calls()).size;
    return count > 1 ? count : undefined;
  });
  private readonly mayReadAll = inject(RightsService).hasRight('ReadGroupActiveCalls');
  /** Then there may be calls to see although the user has none; a small window has no room for that. */
  protected readonly seesOthers = computed(() => this.mayReadAll && !this.app.viewPortInfo().small);
  /** Other windows have their own field for numbers. */
  protected readonly canDial = WindowHelper.inWindow('Call');
  protected readonly dialling = signal(false);
  /** Beside the keypad; the call itself shows its own. */
  protected readonly signs = injectCallSigns(() => (this.dialling() ? this.selectedCall() : undefined));
  private readonly dial = viewChild.required('dial', { read: ViewContainerRef });
  private readonly search = inject(GlobalSearchService, { optional: true });
  protected readonly filter = computed(() => this.app.appSettings().callFilter);
  /** In full screen, the bars of a small window lie above the app. */
  protected readonly belowBar = computed(
    () => this.app.viewPortInfo().haveFloatingAreas && this.app.floatingElementsVisible(),
  );

  constructor() {
    if (this.canDial) this.answerSearchKey();
    this.app.setTitle('activecall.title', undefined, 'icon-phone');
    this.app.setLayoutingPreferences({
      sizes: [{ width: 850, height: 500 }],
      allowedOrientations: ['Landscape', 'Portrait'],
      forceDarkMode: true,
      disableScroll: true,
      useSafeAreaRightLeft: true,
    });
    effect(() => {
      const chosen = this.controls.selectedActiveCall();
      const call = this.selection.findSelectedCall(this.calls(), chosen);
      // A call that is over stays in sight until it goes.
      if (!call && this.calls().every(({ status }) => status === 'Closed')) return;
      this.selectedId.set(call?.callId);
      // What is shown stays when another one begins to ring.
      if (call && call.callId !== chosen) this.controls.selectedActiveCall.set(call.callId);
    });
    effect(() => {
      if (!this.controls.selectedActiveCall()) return;
      untracked(() => {
        this.listed.set(false);
        this.dialling.set(false);
      });
    });
    effect((onCleanup) => {
      if (!this.dialling()) return;
      const opened = untracked(() =>
        this.app.layoutManager.createInlineApp(dialApp, `${this.app.appId}-dial`, {
          component: this.dial(),
          ownerAppId: this.app.appId,
        }),
      );
      void opened.then((dial) => dial?.elementRef.nativeElement.querySelector('input')?.focus());
      onCleanup(() => void opened.then((dial) => dial?.close()));
    });
    effect(() => {
      // Nobody looks at a talk that is over.
      if (this.calls().every(({ status }) => status === 'Closed')) this.app.fullScreen.set(false);
    });
    this.takeFromCards();
    closeAfterCalls(
      this.app,
      // Nobody knows of any before the server has told.
      computed(() => this.calls().length > 0 || !this.places.areKnown()),
      this.listed,
    );
  }

  /** A talk that was the last thing of yesterday leaves no empty screen for today. */
  afterAppInitialized(restoring: boolean): void {
    if (!restoring || this.calls().length) return;
    // Whoever watches the calls of others goes on with that.
    if (this.filter() === 'Active') this.app.close();
    else this.listed.set(true);
  }

  /** What stands here needs no card, and comes back as one line in the top bar when the user goes elsewhere. */
  private takeFromCards(): void {
    const { onScreen, minimized } = this.places;
    const shown = computed(
      () => {
        if (!this.app.layoutInfo().visible) return undefined;
        const selected = this.listed() ? undefined : this.selectedCall();
        return this.calls()
          .filter((call) => !selected || call === selected || isSameConference(call, selected))
          .map(({ callId }) => callId);
      },
      { equal: EqualityHelper.equals },
    );
    effect(() => {
      onScreen.set(shown());
      if (shown()?.length && this.calls().some(isRunning)) minimized.set(true);
    });
    inject(DestroyRef).onDestroy(() => onScreen.set(undefined));
  }

  /** Where there is no search, one looks for whom to call. */
  private answerSearchKey(): void {
    inject(AppFromUrlOpenerService, { optional: true })?.registerCustomAppCreator('GlobalSearch', () => {
      this.dialling.set(true);
      return [];
    });
  }

  /** The keyboard waits here for the call's buttons, which come and go with what the call does. */
  focus(): void {
    this.element.focus({ preventScroll: true });
  }

  protected startCall(): void {
    if (this.canDial) this.dialling.set(true);
    else this.search?.focusGlobalSearch();
  }

  protected setFilter(callFilter: ActiveCallFilter): void {
    this.app.appSettings.set({ callFilter });
  }
}
