import { Component, computed, inject, input, signal } from '@angular/core';
import { type Call, otherParty, ownParty } from '#features/calls/contract/call-model';
import { OpenActiveCallsService } from '#features/calls/contract/open-active-calls';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { ActiveCallControlsService } from '../contract/active-call-controls';
import { CallPanelComponent } from '../panels/call-panel.component';
import { outlivesCall, togglePanel } from '../panels/open-panel';
import type { CallPanel } from './call-buttons';
import { CallContextComponent } from './call-context.component';
import { CallControlMenu } from './call-control-menu';
import { CallControlsComponent, type PanelChoice } from './call-controls.component';
import { CallPictureComponent } from './call-picture.component';
import { companyOf, numberToShow, partyName, shownState } from './call-state';
import { CallTimerComponent } from './call-timer.component';
import { injectCallTitle } from './call-title';
import { CallWhenOnlineRegisterHelper } from './call-when-online-register-helper';
import { partnersOf } from './partners';

/** One call: who it is, how it stands, and what can be done with it. */
@Component({
  selector: 'call-display',
  imports: [
    AvatarComponent,
    CallControlsComponent,
    CallContextComponent,
    CallPanelComponent,
    CallPictureComponent,
    CallTimerComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  templateUrl: './call-display.component.html',
  styleUrl: './call-display.component.css',
  host: { role: 'group', '[class]': `'call ink ' + state().look`, '[attr.aria-label]': 'title()' },
})
export class CallDisplayComponent {
  readonly call = input.required<Call>();
  /** It lies above something else, so it can be made small. */
  readonly floating = input(true);

  protected readonly actions = inject(CallControlMenu);
  protected readonly whenFree = inject(CallWhenOnlineRegisterHelper);
  private readonly app = inject(AppRef);
  private readonly screens = inject(OpenActiveCallsService);
  private readonly selection = inject(ActiveCallControlsService);
  /** What stands open below the buttons. */
  protected readonly panel = signal<CallPanel | undefined>(undefined);

  protected readonly state = computed(() => shownState(this.call()));
  protected readonly other = computed(() => otherParty(this.call()));
  /** Some may also see the calls of others. */
  protected readonly isOwn = computed(() => !!ownParty(this.call()));
  protected readonly partyName = partyName;
  protected readonly title = injectCallTitle(this.call);
  protected readonly number = computed(() => numberToShow(this.other()));
  private readonly displays = inject(EntityDisplayService);
  protected readonly company = computed(() => companyOf(this.other(), this.displays));
  private readonly calls = dataEventToSignal(this.actions.control.ownActiveCalls);
  protected readonly canConnect = computed(() =>
    this.actions.control.canConnect(this.call(), partnersOf(this.call(), this.calls()?.calls)),
  );
  /** A call that waits or is over needs one line. */
  protected readonly small = computed(() => ['Hold', 'Ended'].includes(this.call().state));

  /** What may take longer than the call stands apart from its card. */
  protected choose(choice: PanelChoice): void {
    if (outlivesCall(choice.panel)) void togglePanel(this.app, this.call().callId, choice);
    else this.toggle(choice.panel);
  }

  protected toggle(panel: CallPanel): void {
    this.panel.update((open) => (open === panel ? undefined : panel));
  }

  /** With several others, the user is asked which. */
  protected connect(): void {
    const panel = this.actions.press('Connect', this.call());
    if (panel) this.toggle(panel);
  }

  protected callWhenFree(): void {
    void this.actions.once('CallWhenFree', () => this.whenFree.ask(this.call()));
  }

  protected openScreen(): void {
    this.selection.selectedActiveCall.set(this.call().callId);
    this.screens.openActiveCalls('NotificationAppSelectCall');
  }
}
