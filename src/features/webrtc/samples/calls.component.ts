import { Component, computed, inject, signal } from '@angular/core';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { CallMediaService, fullProcessing, type MediaStreamType, UserMediaService } from '../contract/media';
import { WebRtcCallControllerService, type WebRtcCallInfo } from '../contract/webrtc';

/** For developers: this window as a phone, with every operation as a button and without any comfort. */
@Component({
  selector: 'webrtc-samples',
  template: `
    <form (submit)="dial(number.value, $event)">
      <label>Nummer <input #number type="tel" /></label>
      <label>
        Medien
        <select #types (change)="type.set($any(types).value)">
          @for (one of settings()?.availableMediaStreamTypes; track one) { <option>{{ one }}</option> }
        </select>
      </label>
      <button type="submit" [disabled]="!settings()?.registeredDeviceIds?.length">Anrufen</button>
    </form>
    <p role="alert">{{ failure() }}</p>
    @for (call of calls(); track call.webrtcCallId) {
      <article [attr.aria-label]="call.remote?.preferredDisplayName">
        <h2>{{ call.remote?.preferredDisplayName }} {{ call.remote?.preferredNumber }}</h2>
        <small>{{ call.callId }}</small>
        <output>{{ stateOf(call) }}</output>
        @for (action of actionsOf(call); track action.name) {
          <button type="button" (click)="run(action.run)">{{ action.name }}</button>
        }
      </article>
    }
  `,
  styles: `
    :host { display: block; padding: 1rem; }
    article, form { display: flex; flex-wrap: wrap; gap: .5rem; align-items: baseline; }
    output { flex: 1; }
  `,
})
export class WebRtcSamplesComponent {
  private readonly phone = inject(WebRtcCallControllerService);
  private readonly userMedia = inject(UserMediaService);

  private readonly media = dataEventToSignal(inject(CallMediaService).allCallMedia);

  protected readonly settings = dataEventToSignal(this.phone.webRtcSettings);
  private readonly allCalls = dataEventToSignal(this.phone.calls, { initialValue: [] });
  protected readonly calls = computed(() => this.allCalls().toReversed());
  protected readonly type = signal<MediaStreamType>('Audio');
  protected readonly failure = signal('');

  protected dial(targetNumber: string, event: Event): void {
    event.preventDefault();
    const [from] = this.settings()?.availableDevices ?? [];
    if (from) this.run(() => this.phone.makeCall(from, { routeId: 0, targetNumber, type: this.type() }));
  }

  protected run(action: () => unknown): void {
    this.failure.set('');
    Promise.resolve()
      .then(action)
      .catch((error) => this.failure.set(String(error)));
  }

  protected stateOf(call: WebRtcCallInfo): string {
    if (call.terminated) return `Beendet: ${call.terminatedReason}`;
    if (!call.localOpenTime || !call.remoteOpenTime) {
      const ringsThere = this.media()?.callMedia.get(call.webrtcCallId)?.remote?.state.ringing;
      return call.outbound ? `Ruft an${ringsThere ? ', es klingelt' : ''}` : 'Klingelt';
    }
    const signs = {
      'von mir gehalten': call.localHold,
      'vom anderen gehalten': call.remoteHold,
      stumm: call.localMute,
      'mit Datenkanal': call.dataChannelOpen,
    };
    const media = `sendet ${call.localMediaType}, empfängt ${call.remoteMediaType}`;
    return ['Offen', media, ...Object.entries(signs).flatMap(([name, on]) => (on ? [name] : []))].join(', ');
  }

  /** Everything that the call allows now. */
  protected actionsOf(call: WebRtcCallInfo) {
    const { phone, userMedia } = this;
    const { webrtcCallId: id, terminated, localMediaType } = call;
    const change = (type: MediaStreamType) => ({
      allowed: phone.canResume(id, type),
      run: () => phone.resume(id, type),
    });
    const camera = localMediaType === 'Video' ? 'Kamera aus' : 'Kamera an';
    const actions = {
      Annehmen: { allowed: phone.canAnswer(id, 'Audio'), run: () => phone.answerCall(id, 'Audio') },
      'Mit Kamera annehmen': {
        allowed: phone.canAnswer(id, 'Video'),
        run: () => phone.answerCall(id, 'Video'),
      },
      Ablehnen: { allowed: phone.canAnswer(id, 'Audio'), run: () => phone.reject(id, 'UserDecline', 'user') },
      Halten: { allowed: call.canHold, run: () => phone.hold(id) },
      Fortsetzen: { ...change('Audio'), allowed: call.localHold },
      [camera]: { ...change(localMediaType === 'Video' ? 'Audio' : 'Video') },
      'Bildschirm teilen': change('Screen'),
      Stumm: { allowed: call.canMuteLocal, run: () => userMedia.setLocalMute(id, true) },
      'Ton an': { allowed: call.canUnmuteLocal, run: () => userMedia.setLocalMute(id, false) },
      'Anderes Mikrofon': { allowed: !terminated, run: () => this.switchMicrophone() },
      Auflegen: { allowed: !terminated, run: () => phone.hangup(id, 'user') },
    };
    return Object.entries(actions).flatMap(([name, { allowed, run }]) => (allowed ? { name, run } : []));
  }

  private microphone = 0;

  private switchMicrophone(): Promise<void> {
    const microphones = this.settings()?.userMediaDevices?.audioInputs ?? [];
    const device = microphones[++this.microphone % microphones.length];
    return this.userMedia.setAudioInput(device, fullProcessing);
  }
}
