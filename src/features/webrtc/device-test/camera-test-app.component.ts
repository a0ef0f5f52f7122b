import { Component, computed, inject, signal } from '@angular/core';
import { sessionTexts } from '#assets/i18n/texts';
import { type LoadedTranslateService, TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import type { VideoFilter } from '../contract/media';
import { MediaDeviceServiceImpl } from '../media/media-devices';
import { MediaDeviceTestComponent } from './media-device-test.component';

/** For developers: every device of this machine, to be tried without a login. */
@Component({
  selector: 'camera-test-app',
  imports: [MediaDeviceTestComponent],
  template: `
    @if (ready()) {
      @for (field of fields; track field.label) {
        <label class="field">
          {{ field.label }}
          <select class="input" (change)="field.chosen.set($any($event.target).value)">
            @for (device of field.devices(); track device.deviceId) {
              <option [value]="device.deviceId">{{ device.label }}</option>
            }
          </select>
        </label>
      }
      <media-device-test [audioDeviceIds]="audio()" [showRecordAudioControls]="true" />
      <label class="field">
        Hintergrund
        <select class="input" (change)="filter.set(filters[$any($event.target).selectedIndex]?.filter)">
          @for (one of filters; track one.label) { <option>{{ one.label }}</option> }
        </select>
      </label>
      <media-device-test [videoDeviceId]="camera() || 'default'" [videoFilter]="filter()" />
    }
  `,
  styles: ':host { display: grid; gap: var(--space-4); max-width: 32rem; padding: var(--space-5); }',
})
export class CameraTestAppComponent {
  protected readonly ready = signal(false);
  private readonly devices = dataEventToSignal(new MediaDeviceServiceImpl().devices);
  protected readonly camera = signal('');
  private readonly microphone = signal('');
  private readonly speaker = signal('');
  protected readonly audio = computed(() => ({ in: this.microphone(), out: this.speaker() }));

  protected readonly filter = signal<VideoFilter | undefined>(undefined);
  protected readonly filters: readonly { readonly label: string; readonly filter?: VideoFilter }[] = [
    { label: 'Wie er ist' },
    { label: 'Leicht unscharf', filter: { type: 'blur', value: 6 } },
    { label: 'Sehr unscharf', filter: { type: 'blur', value: 12 } },
    { label: 'Wand', filter: { type: 'virtualBG', value: 0 } },
    { label: 'Fenster', filter: { type: 'virtualBG', value: 1 } },
    { label: 'Regal', filter: { type: 'virtualBG', value: 2 } },
  ];

  protected readonly fields = [
    { label: 'Mikrofon', chosen: this.microphone, devices: computed(() => this.devices()?.audioInputs) },
    { label: 'Lautsprecher', chosen: this.speaker, devices: computed(() => this.devices()?.audioOutputs) },
    { label: 'Kamera', chosen: this.camera, devices: computed(() => this.devices()?.videoInputs) },
  ];

  constructor() {
    inject(AppRef, { optional: true })?.setTitle('Camera and sound', undefined, 'icon-settings');
    // The login page has no texts about devices.
    const texts = inject(TranslateService) as LoadedTranslateService;
    void texts.addTexts(sessionTexts).then(() => this.ready.set(true));
  }
}
