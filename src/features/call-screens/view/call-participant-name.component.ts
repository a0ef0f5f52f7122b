import { CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed, input, linkedSignal, output } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import type { ActiveCallParticipant } from '#features/webrtc/contract/active-call';
import type { ActiveCallParticipantStatus } from '#features/webrtc/contract/webrtc';
import { TranslatePipe } from '#ui/widgets/translate';
import { isTurnedDown, nameOfParticipant, volumeOverrideDefaultValue } from '../conference/participants';
import { ParticipantMenuComponent } from './participant-menu.component';

/** The name plate of a participant: how he is doing, and the way to what the user can do with him. */
@Component({
  selector: 'active-call-participant-name-plate',
  imports: [CdkMenuTrigger, ParticipantMenuComponent, TranslatePipe],
  host: { style: 'display: contents' },
  template: `
    <button class="tile-name" type="button" #plate [cdkMenuTriggerFor]="small() ? null : menu" [disabled]="small() ? !allowFocus() : isMe()">
      @if (status()?.attention) {
        <i class="icon icon-attention tone-warning" role="img" [attr.aria-label]="'activecall.attention' | translate"></i>
      }
      <span class="cut">{{ isMe() ? ('activecall.you' | translate) : name() || ('callCard.anonymous' | translate) }}</span>
      @if (muted()) { <i class="icon icon-mic-off" role="img" [attr.aria-label]="'activecall.muted' | translate"></i> }
      @if (turnedDown()) { <i class="icon icon-speaker-off" role="img" [attr.aria-label]="'activecall.turnedDown' | translate"></i> }
    </button>
    <ng-template #menu>
      <participant-menu
        [call]="call()"
        [participant]="participant()"
        [status]="status()"
        [allowFocus]="allowFocus()"
        [audibleVolume]="audibleVolume()"
        [anchor]="plate"
        (focusSelection)="focusSelection.emit()"
        (videoFocusChange)="videoFocusChange.emit()"
      />
    </ng-template>
  `,
})
export class CallParticipantNameComponent {
  readonly call = input.required<Call>();
  readonly participant = input.required<ActiveCallParticipant>();
  readonly status = input<ActiveCallParticipantStatus>();
  readonly small = input(false);
  /** Whether it can become the large one; a small one does so when it is clicked. */
  readonly allowFocus = input(false);

  readonly focusSelection = output();
  /** The camera and the screen change places. */
  readonly videoFocusChange = output();

  protected readonly isMe = computed(() => this.participant().id === '0');
  protected readonly name = computed(() => nameOfParticipant(this.participant()));
  protected readonly muted = computed(() =>
    this.isMe() ? this.call().callActionInfo.muteLocal : !!this.status()?.mute,
  );
  protected readonly turnedDown = computed(() => isTurnedDown(this.status()));
  /** The last one at which the user could hear the participant. */
  protected readonly audibleVolume = linkedSignal<number | undefined, number>({
    source: () => this.status()?.volumeOverwrite,
    computation: (volume, last) => volume || (last?.value ?? volumeOverrideDefaultValue),
  });
}
