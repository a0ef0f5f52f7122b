import { Component, input, output } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import type { CallPanel } from '../shared/call-buttons';
import { CallJournalComponent } from '../shared/call-journal.component';
import { CallForwardPopupComponent } from './call-forward-popup.component';
import { CallKeypadComponent } from './call-keypad.component';
import { CallSoundComponent } from './call-sound.component';
import { ChoosePartnerComponent } from './choose-partner.component';
import { focusField } from './focus-field';
import { GuestAudioSettingsComponent } from './guest-audio-settings.component';
import { RttInputComponent } from './rtt-input.component';

/** In which the user goes on after a button: part of a card, or a popup over the call view. */
@Component({
  selector: 'call-panel',
  imports: [
    GuestAudioSettingsComponent,
    CallForwardPopupComponent,
    CallJournalComponent,
    CallKeypadComponent,
    CallSoundComponent,
    RttInputComponent,
    ChoosePartnerComponent,
  ],
  template: `
    @switch (panel()) {
      @case ('Keypad') { <call-keypad [call]="call()" /> }
      @case ('Devices') { <guest-audio-settings /> }
      @case ('Sound') { <call-sound [call]="call()" /> }
      @case ('Forward') { <call-forward-popup [call]="call()" (done)="done.emit()" /> }
      @case ('RttChat') { <rtt-input [call]="call()" /> }
      @case ('Journal') { <call-journal [activeCall]="call()" (done)="done.emit()" /> }
      @case ('Connect') { <choose-partner way="Connect" [call]="call()" (done)="done.emit()" /> }
      @case ('Conference') { <choose-partner way="Conference" [call]="call()" (done)="done.emit()" /> }
    }
  `,
})
export class CallPanelComponent {
  readonly call = input.required<Call>();
  readonly panel = input.required<CallPanel>();
  readonly done = output();

  constructor() {
    focusField(this.panel);
  }
}
