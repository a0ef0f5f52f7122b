import { Component, computed, effect, inject, signal } from '@angular/core';
import { SipPhone } from '#api/messages/devices';
import { CallControlService } from '#features/calls/contract/calls';
import type { MediaStreamType } from '#features/webrtc/contract/media';
import { WebRtcCallControllerService } from '#features/webrtc/contract/webrtc';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallPlaces } from '../shared/call-places';
import { ActiveCallComponent } from '../view/active-call.component';

/** All that an invited guest sees: the way into the talk, and the talk. */
@Component({
  selector: 'guest-app',
  imports: [ActiveCallComponent, TranslatePipe],
  template: `
    @if (call(); as call) {
      <active-call [call]="call" />
    } @else {
      <form class="empty" (submit)="$event.preventDefault(); join('Audio')">
        <i class="icon icon-phone" aria-hidden="true"></i>
        <h1 class="title">{{ 'guest.title' | translate }}</h1>
        <p class="muted" role="status">{{ (wasThere() ? 'guest.over' : 'guest.hint') | translate }}</p>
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
    :host { display: grid; height: 100%; min-height: 0; color: var(--text); background: var(--surface); }
    form { align-self: center; justify-self: center; width: min(20rem, 100% - 2 * var(--space-4)); }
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
  protected readonly wasThere = signal(false);

  constructor() {
    inject(AppRef).setTitle('guest.title', undefined, 'icon-phone');
    effect(() => {
      if (this.call()?.status === 'Open') this.wasThere.set(true);
    });
    // What its buttons open stands there as well.
    const { onScreen } = inject(CallPlaces);
    effect(() => onScreen.set(this.calls()?.calls.map(({ callId }) => callId)));
  }

  protected join(type: MediaStreamType): void {
    void this.request.run(async () => {
      this.controller.registerGuestDevice(this.name().trim() || undefined);
      await this.controller.loginId.awaitDefined();
      // Whom a guest calls stands in the invitation.
      await this.controller.makeCall(new SipPhone(), { routeId: 0, targetNumber: '', type });
    }, 'guest.failed');
  }
}
