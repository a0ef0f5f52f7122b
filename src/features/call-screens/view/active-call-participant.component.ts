import { Component, computed, effect, inject, input, output, signal } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import type { ActiveCallParticipant } from '#features/webrtc/contract/active-call';
import {
  type ActiveCallParticipantStatus,
  WebRtcCallControllerService,
} from '#features/webrtc/contract/webrtc';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { isSpeaking, nameOfParticipant, picturesOf } from '../conference/participants';
import { ActiveCallControlsService } from '../contract/active-call-controls';
import { injectCompany } from '../facts/company';
import { numberToShow } from '../shared/call-state';
import { CallParticipantNameComponent } from './call-participant-name.component';
import { emotionMsecs, emotionSign } from './emotions';
import { MovableDirective } from './movable';
import { RemotePointerDirective } from './remote-pointer';
import { TrackConstraintHelper } from './track-constraint-helper';
import { WebRtcVideoComponent } from './web-rtc-video.component';

/** One participant: what he shows, or who he is, and how he is doing. */
@Component({
  selector: 'active-call-participant',
  imports: [
    AvatarComponent,
    CallParticipantNameComponent,
    MovableDirective,
    RemotePointerDirective,
    TooltipDirective,
    TranslatePipe,
    WebRtcVideoComponent,
  ],
  host: {
    class: 'tile',
    role: 'figure',
    '[attr.aria-label]': 'name()',
    '[class.is-speaking]': 'speaking()',
    '[class.muted-border]': 'experimental() && isMe() && call().callActionInfo.muteLocal',
  },
  templateUrl: './active-call-participant.component.html',
  styleUrl: './active-call-participant.component.css',
})
export class ActiveCallParticipantComponent {
  readonly call = input.required<Call>();
  readonly participant = input.required<ActiveCallParticipant>();
  readonly status = input<ActiveCallParticipantStatus>();
  /** Small tiles say less. */
  readonly small = input(false);
  readonly allowFocus = input(false);

  readonly focusSelection = output();

  protected readonly isMe = computed(() => this.participant().id === '0');
  protected readonly name = computed(() => nameOfParticipant(this.participant()));
  protected readonly company = injectCompany(() => this.participant().callParty);
  protected readonly number = computed(() => numberToShow(this.participant().callParty));
  protected readonly speaking = computed(() => !!this.status() && isSpeaking(this.status()!, this.isMe()));

  protected readonly experimental = dataEventToSignal(inject(ActiveCallControlsService).experimentalFeatures);

  /** The camera is large and the screen small. */
  protected readonly swapped = signal(false);
  protected readonly biggerAdditionalVideo = signal(false);
  protected readonly pictures = computed(() => {
    const pictures = picturesOf(this.participant());
    return this.swapped() ? pictures.toReversed() : pictures;
  });

  protected readonly ownCamera = computed(() => {
    const track = this.isMe() && this.pictures().find(({ kind }) => kind === 'Video')?.track;
    return track ? new TrackConstraintHelper(track) : undefined;
  });

  protected readonly emotion = signal<string | undefined>(undefined);

  private readonly controller = inject(WebRtcCallControllerService, { optional: true });
  private readonly borrowed = this.controller && dataEventToSignal(this.controller.borrowedPointer);
  /** The user handles the screen that this participant shows. */
  protected readonly controls = computed(() => {
    const owner = this.borrowed?.();
    const { dataChannelTargetId } = this.participant();
    return (
      !!owner && owner.webrtcCallId === this.call().webrtcCallId && owner.participant === dataChannelTargetId
    );
  });
  constructor() {
    const time = computed(() => this.status()?.emotion?.time ?? 0);
    effect((onCleanup) => {
      const left = time() + emotionMsecs - Date.now();
      if (left <= 0) return;
      this.emotion.set(emotionSign(this.status()?.emotion?.emotion));
      const timer = setTimeout(() => this.emotion.set(undefined), left);
      onCleanup(() => clearTimeout(timer));
    });
  }
}
