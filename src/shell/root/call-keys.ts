import { DestroyRef, inject } from '@angular/core';
import type { CallControlService } from '#features/calls/contract/calls';
import { getLogger } from '#foundation/contract/logging';
import { CallKeysService } from '#host/contract/call-keys';
import { KeyboardActionService } from '#ui/frame/contract/keyboard';

const log = getLogger('CallKeys');

type Calls = Pick<
  CallControlService,
  | 'acceptRinging'
  | 'rejectRinging'
  | 'hangupCurrentCall'
  | 'ringingWebRtc'
  | 'ringingNonWebRtc'
  | 'heldWebRtcCall'
  | 'currentWebRtcCall'
  | 'unhold'
  | 'muteLocal'
  | 'unmuteLocal'
>;

export class CallKeysServiceImpl extends CallKeysService {
  constructor(private readonly calls: Calls) {
    super();
  }

  accept(): void {
    this.run('Accept', async () => {
      if (await this.calls.acceptRinging('by key')) return;
      const held = this.calls.heldWebRtcCall.value;
      if (held) await this.calls.unhold(held);
    });
  }

  hangUp(): void {
    const { ringingWebRtc, ringingNonWebRtc } = this.calls;
    const rings = ringingWebRtc.value || ringingNonWebRtc.value;
    // Also when declining fails: the other call, which goes on meanwhile, was not meant.
    this.run('Hang up', () =>
      rings ? this.calls.rejectRinging('UserDecline', 'by key') : this.calls.hangupCurrentCall('by key'),
    );
  }

  toggleMute(): void {
    const call = this.calls.currentWebRtcCall.value;
    if (!call) return;
    const { muteLocal } = call.callActionInfo;
    this.run('Mute', () =>
      muteLocal ? this.calls.unmuteLocal(call, 'by key') : this.calls.muteLocal(call, 'by key'),
    );
  }

  private run(name: string, action: () => Promise<unknown>): void {
    action().catch((error) => log.reason(`${name} by key`, error)());
  }
}

/** The same in our own windows, by keys that leave typing alone. */
export function registerCallKeys(): void {
  const keys = inject(CallKeysService, { optional: true });
  const keyboard = inject(KeyboardActionService, { optional: true });
  if (!keys || !keyboard) return;
  const commands = [
    { key: 'a', code: 'KeyA', description: 'hotkey.accept-call', run: () => keys.accept() },
    { key: 'h', code: 'KeyH', description: 'hotkey.hang-up', run: () => keys.hangUp() },
  ];
  for (const { key, code, description, run } of commands) {
    const remove = keyboard.register({
      keyBind: { key, code, altKey: true },
      actionType: 'keydown',
      priority: 100,
      scope: 'Global',
      enableOnInput: true,
      description,
      action: (event) => {
        event.preventDefault();
        // Held down, the key would take the next call as well.
        if (!event.repeat) run();
      },
    });
    inject(DestroyRef).onDestroy(remove);
  }
}
