import { Component, computed, effect, inject, linkedSignal, signal } from '@angular/core';
import { ApiClientError } from '#api/contract/api-client-error';
import { SipPhone } from '#api/messages/devices';
import type { Call } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { NotificationToastsComponent } from '#features/notifications/shared/notification-toasts';
import type { MediaStreamType } from '#features/webrtc/contract/media';
import { WebRtcCallControllerService } from '#features/webrtc/contract/webrtc';
import { RejectionReason } from '#foundation/contract/errors';
import { PromiseHelper } from '#foundation/contract/promises';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallPlaces } from '../places/call-places';
import { ActiveCallComponent } from '../view/active-call.component';

/** Others than the guest have ended the call before it began. */
const untaken: readonly Call['closeReason'][] = [
  'Busy',
  'DND',
  'Declined',
  'Failed',
  'NotFound',
  'RemoteHangup',
];

/** Nobody expects to be in a talk a minute after having asked for it. */
const answerMsecs = 10_000;

/** All that an invited guest sees: the way into the talk, the talk, and what he has to know. */
@Component({
  selector: 'guest-app',
  imports: [ActiveCallComponent, NotificationToastsComponent, TranslatePipe],
  template: `
    @let hint = state();
    <notification-toasts />
    @if (call(); as call) {
      <active-call class="ink" [call]="call" />
    } @else {
      <form class="empty" (submit)="$event.preventDefault(); join('Audio')">
        <i class="icon icon-phone" aria-hidden="true"></i>
        <h1 class="title">{{ 'guest.title' | translate }}</h1>
        <p class="muted" role="status">{{ hint | translate }}</p>
        <label class="field">
          <span class="label">{{ 'guest.name' | translate }}</span>
          <input #given class="input" autocomplete="name" maxlength="100" [value]="name()" (input)="name.set(given.value)" />
        </label>
        <button class="btn btn-solid" type="submit" [disabled]="request.running()">{{ 'guest.join' | translate }}</button>
        <button class="btn" type="button" [disabled]="request.running()" (click)="join('Video')">
          <i class="icon icon-video" aria-hidden="true"></i>{{ 'guest.joinWithCamera' | translate }}
        </button>
      </form>
    }
  `,
  styles: `
    :host { display: grid; grid-template-rows: auto minmax(0, 1fr); height: 100%; min-height: 0; color: var(--text); background: var(--surface); }
    notification-toasts { justify-self: center; width: min(26rem, 100% - 2 * var(--space-3)); }
    notification-toasts:not(:empty) { margin-top: var(--space-3); }
    form { align-self: safe center; justify-self: center; width: min(20rem, 100% - 2 * var(--space-4)); }
    form > :is(.field, .btn) { width: 100%; }
    .field { text-align: start; }
  `,
})
export class GuestAppComponent {
  private readonly controller = inject(WebRtcCallControllerService);
  protected readonly request = injectRequest();
  private readonly calls = dataEventToSignal(inject(CallControlService).ownActiveCalls);
  protected readonly call = computed(() => this.calls()?.calls[0]);
  protected readonly name = signal('');
  /** What stands above the name: in the end, how the last call went. */
  protected readonly state = linkedSignal<Call | undefined, string>({
    source: this.call,
    computation: (call, before) => {
      if (!call) return before?.value ?? 'guest.hint';
      if (call.openClientTime) return 'guest.over';
      return untaken.includes(call.closeReason) ? 'guest.untaken' : 'guest.hint';
    },
  });

  constructor() {
    inject(AppRef).setTitle('guest.title', undefined, 'icon-phone');
    // What its buttons open stands there as well.
    const { onScreen } = inject(CallPlaces);
    effect(() => onScreen.set(this.calls()?.calls.map(({ callId }) => callId)));
  }

  protected join(type: MediaStreamType): void {
    void this.request.run(async () => {
      const { controller } = this;
      controller.registerGuestDevice(this.name().trim() || undefined);
      const answer = controller.serverStatus.awaitChecked((each) => each !== 'Unknown');
      const status = await PromiseHelper.timeoutPromise(answer, answerMsecs).catch(() => {
        throw new ApiClientError('ConnectionError');
      });
      if (status !== 'Ready')
        throw RejectionReason.from(status, { titleKey: 'guest.notInvited', hideReason: true });
      // Whom a guest calls stands in the invitation.
      await controller.makeCall(new SipPhone(), { routeId: 0, targetNumber: '', type }).catch((error) => {
        const isCamera = `${error?.titleKey}`.startsWith('error.media.accessCamera');
        throw isCamera ? RejectionReason.from(error, { titleKey: 'guest.withoutCamera' }) : error;
      });
    }, 'guest.failed');
  }
}
