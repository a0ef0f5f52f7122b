import { Component, input, output } from '@angular/core';
import type { Call } from '../../calls/contract/call-model';
import type { CallPanel } from '../shared/call-buttons';
import { CallJournalComponent } from '../shared/call-journal.component';
import { CallDevicesComponent } from './call-devices.component';
import { CallForwardComponent } from './call-forward.component';
import { CallKeypadComponent } from './call-keypad.component';
import { CallSoundComponent } from './call-sound.component';
import { CallTextComponent } from './call-text.component';
import { ChoosePartnerComponent } from './choose-partner.component';
import { focusField } from './focus-field';

/** In which the user goes on after a button: part of a card, or a popup over the call view. */
@Component({
  selector: 'call-panel',
  imports: [
    CallDevicesComponent,
    CallForwardComponent,
    CallJournalComponent,
    CallKeypadComponent,
    CallSoundComponent,
    CallTextComponent,
    ChoosePartnerComponent,
  ],
  template: `
    @switch (panel()) {
      @case ('Keypad') { <call-keypad [call]="call()" /> }
      @case ('Devices') { <call-devices /> }
      @case ('Sound') { <call-sound [call]="call()" /> }
      @case ('Forward') { <call-forward [call]="call()" (done)="done.emit()" /> }
      @case ('RttChat') { <call-text [call]="call()" /> }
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
