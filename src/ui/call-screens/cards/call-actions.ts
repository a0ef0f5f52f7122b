import { Injectable, inject, signal } from '@angular/core';
import type { Call } from '../../calls/contract/call-model';
import { CallControlService } from '../../calls/contract/calls';
import { NotificationService } from '../../notifications/contract/notifications';

const reason = 'call card';

/** What several places offer for a call, and what becomes visible of it. */
@Injectable({ providedIn: 'root' })
export class CallActions {
  readonly control = inject(CallControlService);
  private readonly notifications = inject(NotificationService);

  /** The running calls are in the top bar only, so that their cards cover nothing. */
  readonly minimized = signal(false);

  end(call: Call): Promise<void> {
    return this.run(() =>
      call.callActionInfo.canReject
        ? this.control.reject(call, 'UserDecline', reason)
        : this.control.hangup(call, reason),
    );
  }

  toggleMute(call: Call): Promise<void> {
    return this.run(() =>
      call.callActionInfo.muteLocal
        ? this.control.unmuteLocal(call, reason)
        : this.control.muteLocal(call, reason),
    );
  }

  /** A refusal is said, too: nothing a user presses may just do nothing. */
  async run(action: () => unknown): Promise<void> {
    try {
      if ((await action()) === false) this.notifications.publishWarn([{ key: 'callCard.refused' }]);
    } catch (error) {
      this.notifications.publishError(error, { key: 'callCard.failed' });
    }
  }
}
