import { Component } from '@angular/core';
import { AvatarPictureComponent } from '../avatar';

/** Calls: ringing, running, on hold, and with video. */
@Component({
  selector: 'call-samples',
  imports: [AvatarPictureComponent],
  templateUrl: './calls.component.html',
})
export class CallSamplesComponent {
  protected readonly ringingTools = [
    ['speaker-off', 'Lautlos'],
    ['forward', 'Weiterleiten'],
    ['voicemail', 'Anruf\u00adbeantworter'],
    ['chat', 'Antworten'],
  ];
  protected readonly tools = [
    ['mic', 'Stumm'],
    ['hold', 'Halten'],
    ['keypad', 'Tasten'],
    ['speaker', 'Lautstärke'],
    ['merge', 'Verbinden'],
    ['conference', 'Konferenz'],
    ['note', 'Notiz'],
    ['more', 'Mehr'],
  ];
}
