import { Component, computed, inject, input, output } from '@angular/core';
import { type Call, canEndConference, ownParty } from '#features/calls/contract/call-model';
import type { SoundWay } from '#features/calls/contract/calls';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import {
  type ActiveCallParticipant,
  type ActiveCallParticipants,
  ActiveCallService,
  type ParticipantStatuses,
} from '#features/webrtc/contract/active-call';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { RightsService } from '#ui/frame/contract/rights';
import { keepPlaces } from '#ui/widgets/aim';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { followCall } from '../facts/follow';
import { InviteParticipantComponent } from '../panels/invite-participant.component';
import { OpenPanels } from '../panels/open-panels';
import { Conferences } from './conferences';
import { withConferenceMembers } from './joined-members';
import { nameOfParticipant } from './participants';
import { SilencedMembers } from './silenced-members';

interface Member {
  /** Through which they take part. */
  readonly call: Call;
  readonly participant: ActiveCallParticipant;
}

const keyOf = ({ participant: { callParty } }: Member) => `${callParty.callId} ${callParty.caller}`;

/** Through which the user takes part: the one in which they talk, here or on another device, if there are several. */
export function ownConferenceCall(calls: readonly Call[]): Call | undefined {
  const own = calls.filter((call) => ownParty(call) && call.status === 'Open');
  return (
    own.find(({ callActionInfo }) => callActionInfo.currentWebRtcCall) ??
    own.find(({ state }) => state === 'Open') ??
    own[0]
  );
}

/** Whoever may end a conference may also silence its members, and send them away. */
export function moderates(calls: readonly Call[], administrator: boolean): boolean {
  const own = ownConferenceCall(calls) ?? calls[0];
  const record = own?.calls[0];
  return !!own && !!record && canEndConference(record, [own.caller, own.callee], administrator);
}

/** Who else takes part in a conference, to be silenced or removed, and who is still missing. */
@Component({
  selector: 'conference-members',
  host: { class: 'stack' },
  imports: [InviteParticipantComponent, AvatarComponent, TooltipDirective, TranslatePipe],
  template: `
    <!-- Whoever is looked for takes the place of those who are there. -->
    @for (member of invites() ? [] : members(); track keyOf(member)) {
      @let party = member.participant.callParty;
      <div class="row" [style.visibility]="present().includes(member) ? null : 'hidden'">
        <span class="face">
          <avatar [contactId]="party.displayPersonId" [name]="party.displayName" [imageURL]="party.imageUrl" />
        </span>
        @let muted = statuses().get(member.participant.id)?.mute;
        <span class="row-main">
          <span class="line">
            <span class="row-name">{{ nameOf(member.participant) || ('callCard.anonymous' | translate) }}</span>
            @if (muted) {
              <i class="icon icon-s icon-mic-off" role="img" [attr.aria-label]="'activecall.muted' | translate"></i>
            }
          </span>
          @if (silenced.isUntold(member.participant, !!muted)) {
            <small class="untold">{{ 'activecall.silenceMember.untold' | translate }}</small>
          }
        </span>
        @if (moderates()) {
          <span class="row-end">
            @for (sound of sounds; track sound.way) {
              <button
                class="btn btn-icon btn-quiet"
                type="button"
                [attr.aria-pressed]="silenced.has(member.participant, sound.way)"
                [text-tooltip]="'activecall.silenceMember.' + sound.way | translate"
                (click)="silence(member, sound.way)"
              >
                <i [class]="'icon icon-' + sound.icon + (silenced.has(member.participant, sound.way) ? '-off' : '')" aria-hidden="true"></i>
              </button>
            }
            <button class="btn btn-icon btn-quiet" type="button" [text-tooltip]="'activecall.removeMember' | translate" (click)="remove(member)">
              <i class="icon icon-close" aria-hidden="true"></i>
            </button>
          </span>
        }
      </div>
    }
    @if (canInvite && own(); as own) {
      <button class="btn" type="button" [attr.aria-expanded]="invites()" (click)="invite(!invites())">
        <i class="icon icon-plus" aria-hidden="true"></i>{{ 'activecall.invite' | translate }}
      </button>
      @if (invites()) { <invite-participant [conference]="own" (done)="invite(false); invited.emit()" /> }
    }
  `,
  styles: `
    :host { container-type: inline-size; }
    /* Whoever sends somebody away has to read all of the name. */
    .row-main > .line { display: flex; white-space: normal; overflow-wrap: anywhere; }
    /* Usually they are told in this moment. */
    .untold { white-space: normal; animation: appear 0s 2s backwards; }
    @keyframes appear { from { visibility: hidden; } }
    /* Beside buttons for fingers, it takes the room of the picture. */
    @media (pointer: coarse) {
      @container (17rem <= width < 20rem) {
        .face:has(~ .row-end) { display: none; }
        .face:has(~ .row-end) + .row-main { grid-column: span 2; }
      }
    }
    /* In a side bar, the name comes first. */
    @container (width < 17rem) {
      .row { grid-template-columns: auto minmax(0, 1fr); }
      .row-end { grid-column: 1 / -1; justify-self: end; }
    }
  `,
})
export class ConferenceMembersComponent {
  /** Those that are known here. */
  readonly calls = input.required<readonly Call[]>();
  readonly invited = output();

  protected readonly actions = inject(CallControlMenu);
  protected readonly sounds = [
    { way: 'Send', icon: 'mic' },
    { way: 'Receive', icon: 'speaker' },
  ] as const;
  private readonly conferences = inject(Conferences);
  private readonly conference = computed(() => {
    const [known] = this.calls();
    const calls = known ? this.conferences.togetherWith(known) : [];
    return calls.toSorted((a, b) => a.startClientTime - b.startClientTime);
  });
  private readonly administrator = inject(RightsService).hasRight('Administrator');
  protected readonly canInvite = inject(AccessCheckerService).isEnabled('AddParticipantToConference');
  protected readonly own = computed(() => ownConferenceCall(this.conference()));
  private readonly panels = inject(OpenPanels);
  protected readonly invites = computed(() => {
    const id = this.own()?.conferenceId;
    return !!id && this.panels.invitesInto() === id;
  });
  protected readonly moderates = computed(() => moderates(this.conference(), this.administrator));
  private readonly service = inject(ActiveCallService);
  private readonly ownId = computed(() => this.own()?.callId ?? '');
  private readonly participants = followCall<ActiveCallParticipants>(
    this.ownId,
    (id) => this.service.observeActiveCallParticipantsNoStream(id),
    { others: [] },
  );
  protected readonly statuses = followCall<ParticipantStatuses>(
    this.ownId,
    (id) => this.service.observeActiveCallParticipantStatuses(id),
    new Map(),
  );
  protected readonly present = computed<readonly Member[]>(() => {
    const [known] = this.conference();
    const all = known && withConferenceMembers(this.participants(), known, this.conference()).others;
    return (all ?? []).flatMap((participant) => {
      const call = this.conference().find(({ callId }) => callId === participant.callParty.callId);
      return call ? [{ call, participant }] : [];
    });
  });
  protected readonly members = keepPlaces(this.present, keyOf, { newcomers: 'later' });
  protected readonly keyOf = keyOf;
  protected readonly nameOf = nameOfParticipant;
  protected readonly silenced = inject(SilencedMembers);

  protected invite(wanted: boolean): void {
    this.panels.invitesInto.set(wanted ? this.own()?.conferenceId : undefined);
    if (wanted) this.actions.opensField();
  }

  protected silence({ call, participant }: Member, way: SoundWay): void {
    void this.actions.run(() => this.silenced.toggle(call, this.own() ?? call, participant, way));
  }

  protected remove({ call, participant: { callParty } }: Member): void {
    const leave = () => this.actions.control.removeFromConference(call, callParty.caller);
    void this.actions.once(`Remove ${call.callId} ${callParty.caller}`, leave);
  }
}
