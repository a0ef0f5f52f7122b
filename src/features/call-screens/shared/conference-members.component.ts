import { Component, computed, inject, input, output, signal } from '@angular/core';
import {
  type Call,
  canEndConference,
  ownParty,
  type ParticipantDisplay,
} from '#features/calls/contract/call-model';
import type { SoundWay } from '#features/calls/contract/calls';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { InviteParticipantComponent } from '../panels/invite-participant.component';
import { CallControlMenu, memberKey } from './call-control-menu';
import { isSameConference, otherMembers } from './other-members';

interface Member {
  readonly call: Call;
  readonly party: ParticipantDisplay;
}

/** Through which the user takes part: the one that is here, if there are several. */
export function ownConferenceCall(calls: readonly Call[]): Call | undefined {
  const own = calls.filter((call) => ownParty(call) && call.status === 'Open');
  return own.find(({ callActionInfo }) => callActionInfo.currentWebRtcCall) ?? own[0];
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
    @for (member of members(); track member.call.callId + member.party.caller) {
      <div class="row">
        <avatar [contactId]="member.party.displayPersonId" [name]="member.party.displayName" [imageURL]="member.party.imageUrl" />
        <span class="row-main"><span class="row-name">{{ member.party.displayName || member.party.internalNumber || member.party.externalNumber }}</span></span>
        @if (moderates()) {
          <span class="row-end">
            @for (sound of sounds; track sound.way) {
              <button
                class="btn btn-icon btn-quiet"
                type="button"
                [attr.aria-pressed]="isSilenced(member, sound.way)"
                [text-tooltip]="'activecall.silenceMember.' + sound.way | translate"
                (click)="actions.silenceMember(member.call, member.party.caller, sound.way)"
              >
                <i [class]="'icon icon-' + sound.icon + (isSilenced(member, sound.way) ? '-off' : '')" aria-hidden="true"></i>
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
      <button class="btn" type="button" [attr.aria-expanded]="invites()" (click)="invites.set(!invites())">
        <i class="icon icon-plus" aria-hidden="true"></i>{{ 'activecall.invite' | translate }}
      </button>
      @if (invites()) { <invite-participant [conference]="own" (done)="invites.set(false); invited.emit()" /> }
    }
  `,
  styles: `
    :host { container-type: inline-size; }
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
  private readonly groupCalls = dataEventToSignal(this.actions.control.ownGroupCalls);
  /** With those between members whom the user has never called. */
  private readonly conference = computed(() => {
    const [known] = this.calls();
    const whole = known && this.groupCalls()?.calls.filter((call) => isSameConference(call, known));
    return whole?.length ? whole : this.calls();
  });
  private readonly administrator = inject(RightsService).hasRight('Administrator');
  protected readonly canInvite = inject(AccessCheckerService).isEnabled('AddParticipantToConference');
  protected readonly invites = signal(false);
  protected readonly own = computed(() => ownConferenceCall(this.conference()));
  protected readonly moderates = computed(() => moderates(this.conference(), this.administrator));
  protected readonly members = computed<readonly Member[]>(() =>
    otherMembers(this.conference()).flatMap((party) => {
      const call = this.conference().find(({ callId }) => callId === party.callId);
      return call ? [{ call, party }] : [];
    }),
  );

  protected remove({ call, party }: Member): void {
    const leave = () => this.actions.control.removeFromConference(call, party.caller);
    void this.actions.once(`Remove ${memberKey(call, party.caller)}`, leave);
  }

  protected isSilenced({ call, party }: Member, way: SoundWay): boolean {
    return this.actions.silenced().has(`${memberKey(call, party.caller)} ${way}`);
  }
}
