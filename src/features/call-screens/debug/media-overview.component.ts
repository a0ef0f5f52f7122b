import { JsonPipe } from '@angular/common';
import { Component, computed, input } from '@angular/core';
import type { ActiveCallParticipants } from '#features/webrtc/contract/active-call';
import type { MediaTrackInfo, ParticipantStreams } from '#features/webrtc/contract/media';

/** For developers: the media of one call, track by track. */
@Component({
  selector: 'media-overview',
  imports: [JsonPipe],
  template: `
    @for (track of tracks(); track $index) {
      <div class="caption">{{ describe(track) }}</div>
      @for (source of track.transceiver?.receiver?.getSynchronizationSources() ?? []; track source.source) {
        <pre class="caption">{{ source | json }}</pre>
      }
    }
    @for (streams of participants().remoteMediaStreams?.streams ?? []; track streams.participantId) {
      <div class="caption">ParticipantId: {{ streams.participantId }} - {{ streams.kind }} - {{ nameOf(streams) }}</div>
    }
    @for (line of descriptors(); track line[0]) {
      <pre class="caption">{{ line[0] }} {{ line[1] | json }}</pre>
    }
  `,
})
export class MediaOverviewComponent {
  readonly participants = input.required<ActiveCallParticipants>();

  protected readonly tracks = computed(() => {
    const { me, remoteMediaStreams } = this.participants();
    const { audio, video, screen } = me?.mediaTracks ?? {};
    const remote = (remoteMediaStreams?.streams ?? []).flatMap((one) => [one.video, one.screen]);
    return [remoteMediaStreams?.audioTrack, audio, video, screen, ...remote].filter(
      (track) => track !== undefined,
    );
  });
  protected readonly descriptors = computed(() => [
    ...(this.participants().remoteMediaStreams?.streamDescriptorPerMid ?? []),
  ]);

  protected describe({ kind, mid, direction, transceiver, trackId }: MediaTrackInfo): string {
    return `${kind} - mid:${mid} - ${direction} (transceiver: ${transceiver?.direction}) - ${trackId}`;
  }

  protected nameOf({ me, participant }: ParticipantStreams): string {
    return me ? 'me' : (participant?.preferredDisplayName ?? '');
  }
}
