import { Injectable, inject, signal } from '@angular/core';
import { filter, pairwise, take, takeWhile } from 'rxjs';
import type { Call } from '#features/calls/contract/call-model';
import { CallControlService, type SoundWay } from '#features/calls/contract/calls';
import { type ActiveCallParticipant, ActiveCallService } from '#features/webrtc/contract/active-call';

/** Whom the user has silenced in a conference, which the server tells to them alone. */
@Injectable({ providedIn: 'root' })
export class SilencedMembers {
  private readonly control = inject(CallControlService);
  private readonly calls = inject(ActiveCallService);
  private readonly keys = signal<ReadonlySet<string>>(new Set());

  has(member: ActiveCallParticipant, sound: SoundWay): boolean {
    return this.keys().has(keyOf(member, sound));
  }

  /** Through the call in which somebody takes part, as the user does in his own. */
  async toggle(call: Call, own: Call, member: ActiveCallParticipant, sound: SoundWay): Promise<boolean> {
    const key = keyOf(member, sound);
    const on = !this.keys().has(key);
    if (!(await this.control.muteMember(call, member.callParty.caller, sound, on))) return false;
    this.keys.update((keys) => new Set([...keys].filter((one) => one !== key).concat(on ? key : [])));
    if (on && sound === 'Send') this.forgetWhenHeard(own, member, key);
    return true;
  }

  /** Everybody may switch their own microphone on again. */
  private forgetWhenHeard({ callId }: Call, { id }: ActiveCallParticipant, key: string): void {
    this.calls
      .observeActiveCallParticipantStatus(callId, id)
      .pipe(
        takeWhile((status) => !!status),
        pairwise(),
        filter(([before, now]) => !!before?.mute && !now?.mute),
        take(1),
      )
      .subscribe(() => this.keys.update((keys) => new Set([...keys].filter((one) => one !== key))));
  }
}

const keyOf = ({ callParty: { callId, caller } }: ActiveCallParticipant, sound: SoundWay) =>
  `${callId} ${caller} ${sound}`;
