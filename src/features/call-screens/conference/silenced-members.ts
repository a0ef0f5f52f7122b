import { Injectable, inject, signal } from '@angular/core';
import { filter, pairwise, take, takeWhile } from 'rxjs';
import type { Call } from '#features/calls/contract/call-model';
import { CallControlService, type SoundWay } from '#features/calls/contract/calls';
import { isGuest } from '#features/calls/shared/names-of-parties';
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

  /** Guests see that nobody hears them only where the server says so, and never that they hear nobody. */
  isUntold(member: ActiveCallParticipant, muted: boolean): boolean {
    const isSilent = this.has(member, 'Receive') || (this.has(member, 'Send') && !muted);
    return isSilent && isGuest(member.callParty);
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

  /** Colleagues may switch their own microphones on again; for guests, only the server can tell. */
  private forgetWhenHeard({ callId }: Call, { id, callParty }: ActiveCallParticipant, key: string): void {
    const sign = isGuest(callParty) ? 'silenced' : 'mute';
    this.calls
      .observeActiveCallParticipantStatus(callId, id)
      .pipe(
        takeWhile((status) => !!status),
        pairwise(),
        filter(([before, now]) => !!before?.[sign] && !now?.[sign]),
        take(1),
      )
      .subscribe(() => this.keys.update((keys) => new Set([...keys].filter((one) => one !== key))));
  }
}

const keyOf = ({ callParty: { callId, caller } }: ActiveCallParticipant, sound: SoundWay) =>
  `${callId} ${caller} ${sound}`;
