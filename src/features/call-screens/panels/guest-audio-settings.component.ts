import { NgComponentOutlet } from '@angular/common';
import { Component, signal, type Type } from '@angular/core';
import { audioDevicesSection, cameraSection } from '#features/calls/contract/settings-sections';
import { streamsOfPhone } from '#features/phone-shell/contract/streams';

/** Camera, microphone and speaker, for those who find out during the talk that it is the wrong one; guests have them here alone. */
@Component({
  selector: 'guest-audio-settings',
  imports: [NgComponentOutlet],
  host: { class: 'stack' },
  template: `
    @for (section of sections(); track section) { <ng-container *ngComponentOutlet="section" /> }
  `,
})
export class GuestAudioSettingsComponent {
  protected readonly sections = signal<readonly Type<unknown>[]>([]);

  constructor() {
    const offered = streamsOfPhone ? [cameraSection] : [cameraSection, audioDevicesSection];
    void Promise.all(offered.map(({ load }) => load())).then((sections) => this.sections.set(sections));
  }
}
