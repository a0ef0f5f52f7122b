import { Component, computed, inject } from '@angular/core';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { VoiceBoxComponent } from './voice-box.component';
import { voiceBoxesOf } from './voice-boxes';

/** The user's own voice mail and that of the groups. */
@Component({
  selector: 'voice-box-settings',
  imports: [VoiceBoxComponent],
  template: '@for (box of boxes(); track box.id) { <voice-box [box]="box" /> }',
})
export class VoiceBoxSettingsComponent {
  private readonly info = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  protected readonly boxes = computed(() => voiceBoxesOf(this.info()?.devices, this.info()?.groupDevices));
}
