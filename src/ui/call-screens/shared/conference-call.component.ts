import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslateService } from '../../../foundation/contract/texts';
import {
  type Call,
  ConferenceCallHelper,
  canEndConference,
  ownParty,
  type ParticipantDisplay,
} from '../../calls/contract/call-model';
import { PersonAvatarComponent } from '../../people/shared/person-avatar.component';
import { AccessCheckerService } from '../../shell/contract/access-checker';
import { RightsService } from '../../shell/contract/rights';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';
import { CallPanelComponent } from '../panels/call-panel.component';
import { CallActions, memberKey } from './call-actions';
import type { CallPanel } from './call-buttons';
import { CallButtonsComponent } from './call-buttons.component';
import { callTime } from './call-state';

interface Member {
  readonly call: Call;
  readonly party: ParticipantDisplay;
}

/** A conference: who takes part, and what the user can do in it. Each member has a call of his own. */
@Component({
  selector: 'conference-call',
  imports: [CallButtonsComponent, CallPanelComponent, PersonAvatarComponent, TooltipDirective, TranslatePipe],
  host: { class: 'call ink is-active', role: 'group', '[attr.aria-label]': 'name()' },
  templateUrl: './conference-call.component.html',
})
export class ConferenceCallComponent {
  readonly calls = input.required<readonly Call[]>();
  readonly now = input.required<number>();

  protected readonly actions = inject(CallActions);
  protected readonly canInvite = inject(AccessCheckerService).isEnabled('AddParticipantToConference');
  private readonly administrator = inject(RightsService).hasRight('Administrator');

  /** Through which the user takes part: the one that is here, if there are several. */
  protected readonly own = computed(() => {
    const own = this.calls().filter((call) => ownParty(call) && call.status === 'Open');
    return own.find(({ callActionInfo }) => callActionInfo.currentWebRtcCall) ?? own[0];
  });
  private readonly texts = inject(TranslateService);
  protected readonly name = computed(
    () =>
      ConferenceCallHelper.findConferenceRoomParticipant(this.calls())?.displayName ||
      this.texts.getTranslation('callCard.tool.Conference'),
  );
  protected readonly time = computed(() => {
    const since = Math.min(...this.calls().map(({ openClientTime }) => openClientTime || this.now()));
    return callTime(this.now() - since);
  });
  protected readonly members = computed<readonly Member[]>(() =>
    this.calls().flatMap((call) =>
      ConferenceCallHelper.getConferenceParticipants([call])
        .filter(
          (party) => !party.me && !party.serverParticipant?.conferenceDevice && party.status !== 'Closed',
        )
        .map((party) => ({ call, party })),
    ),
  );
  protected readonly endsAll = computed(() => {
    const own = this.own() ?? this.calls()[0];
    const record = own?.calls[0];
    return !!own && !!record && canEndConference(record, [own.caller, own.callee], this.administrator);
  });
  protected readonly panel = signal<CallPanel | undefined>(undefined);

  protected remove({ call, party }: Member): void {
    void this.actions.run(() => this.actions.control.removeFromConference(call, party.caller));
  }

  protected isSilenced({ call, party }: Member): boolean {
    return this.actions.silenced().has(memberKey(call, party.caller));
  }

  /** For administrators, who need not take part. */
  protected terminate(): void {
    const [call] = this.calls();
    void this.actions.run(() => this.actions.control.terminateConference(call?.conferenceId ?? ''));
  }

  protected toggle(panel: CallPanel): void {
    this.panel.update((open) => (open === panel ? undefined : panel));
  }
}
