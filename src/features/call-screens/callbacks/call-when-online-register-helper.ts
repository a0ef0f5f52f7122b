import { Injectable, inject } from '@angular/core';
import { VoipSettingsClientService } from '#api/clients/functions';
import { ApiClientService } from '#api/contract/api-client';
import { SetAutomaticCallbackActionRequest } from '#api/messages/telephony-settings';
import { type Call, callType, otherParty, wentOn } from '#features/calls/contract/call-model';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { OwnCallbacks } from './own-automatic-callback-requests';

/** Whoever reached nobody can leave it to the server to call again once the other one is free. */
@Injectable({ providedIn: 'root' })
export class CallWhenOnlineRegisterHelper {
  private readonly client = new VoipSettingsClientService(inject(ApiClientService));
  private readonly access = inject(AccessCheckerService);
  private readonly own = inject(OwnCallbacks);

  canAsk(call: Call): boolean {
    return this.canAskFor(targetOf(call));
  }

  isAsked(call: Call): boolean {
    return this.isAskedFor(targetOf(call));
  }

  ask(call: Call): Promise<boolean> {
    return this.askFor(targetOf(call));
  }

  /** By the internal number of a colleague. */
  canAskFor(target: string | undefined): boolean {
    return !!target && !this.isAskedFor(target) && this.access.isEnabled('CallWhenOnline');
  }

  async askFor(target: string | undefined): Promise<boolean> {
    const request = SetAutomaticCallbackActionRequest.of({ mode: 'Auto', thisDevice: true, target });
    return (await this.client.update(request)).success;
  }

  private isAskedFor(target: string | undefined): boolean {
    return !!target && !!this.own.outgoing().some(({ targetNumber }) => targetNumber === target);
  }
}

/** The server sees of colleagues alone when they are free, and rooms and announcements always are. */
function targetOf(call: Call): string | undefined {
  const { closeReason = '' } = call;
  const other = otherParty(call);
  const wasMissed =
    callType(call) === 'Outgoing' && !wentOn(call) && ['Busy', 'DND', 'NotFound'].includes(closeReason);
  const number = wasMissed && other?.internal ? other.internalNumber : undefined;
  return PhonenumberHelper.isSpecialNumber(number ?? '') ? undefined : number;
}
