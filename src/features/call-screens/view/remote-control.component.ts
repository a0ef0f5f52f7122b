import { Component, computed, inject, input } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import type { ActiveCallParticipant, ParticipantStatuses } from '#features/webrtc/contract/active-call';
import { type RemoteControlGrant, WebRtcCallControllerService } from '#features/webrtc/contract/webrtc';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { nameOfParticipant } from '../conference/participants';

/** Who wants to handle the user's screen, who does it now, and whose screen the user handles. */
@Component({
  selector: 'remote-control',
  imports: [TranslatePipe],
  template: `
    @for (one of asking(); track one.id) {
      <div class="banner tone-warning" role="alert">
        <i class="icon icon-screen" aria-hidden="true"></i>
        <p class="grow">{{ 'activecall.control.asks' | translate: name(one) }}</p>
        <button class="btn btn-s" type="button" (click)="end(one, true)">{{ 'activecall.control.refuse' | translate }}</button>
        <button class="btn btn-s btn-solid" type="button" (click)="allow(one)">{{ 'activecall.control.allow' | translate }}</button>
      </div>
    }
    @if (guest(); as one) {
      <div class="banner tone-warning" role="status">
        <i class="icon icon-screen" aria-hidden="true"></i>
        <p class="grow">{{ 'activecall.control.guest' | translate: name(one) }}</p>
        <button class="btn btn-s" type="button" (click)="end(one, true)">{{ 'activecall.control.end' | translate }}</button>
      </div>
    }
    @if (host(); as one) {
      <div class="banner" role="status">
        <i class="icon icon-screen" aria-hidden="true"></i>
        <p class="grow">{{ 'activecall.control.host' | translate: name(one) }}</p>
        <button class="btn btn-s" type="button" (click)="end(one, false)">{{ 'activecall.control.end' | translate }}</button>
      </div>
    }
  `,
  styles: ':host { display: grid; } .banner { margin: 0 var(--space-3) var(--space-2); }',
})
export class RemoteControlComponent {
  readonly call = input.required<Call>();
  readonly others = input.required<readonly ActiveCallParticipant[]>();
  readonly statuses = input.required<ParticipantStatuses>();

  private readonly controller = inject(WebRtcCallControllerService);
  private readonly actions = inject(CallControlMenu);
  private readonly lent = dataEventToSignal(this.controller.remoteControlGrant);
  private readonly borrowed = dataEventToSignal(this.controller.borrowedPointer);

  protected readonly name = nameOfParticipant;
  protected readonly guest = computed(() => this.find(this.lent()));
  protected readonly host = computed(() => this.find(this.borrowed()));
  protected readonly asking = computed(() =>
    this.call().sharingScreen
      ? this.others().filter(({ id }) => this.statuses().get(id)?.requestingRemoteControl)
      : [],
  );

  protected allow({ dataChannelTargetId: participant = 0 }: ActiveCallParticipant): void {
    const { webrtcCallId = 0 } = this.call();
    void this.actions.run(() => this.controller.grantRemoteControl({ webrtcCallId, participant }));
  }

  protected end({ dataChannelTargetId = 0 }: ActiveCallParticipant, ownScreen: boolean): void {
    const [controller, controllee] = ownScreen ? [dataChannelTargetId, 0] : [0, dataChannelTargetId];
    this.controller.revokeRemoteControl(this.call().webrtcCallId ?? 0, controller, controllee);
  }

  private find(grant: RemoteControlGrant | undefined): ActiveCallParticipant | undefined {
    if (!grant || grant.webrtcCallId !== this.call().webrtcCallId) return undefined;
    return this.others().find(({ dataChannelTargetId }) => dataChannelTargetId === grant.participant);
  }
}
