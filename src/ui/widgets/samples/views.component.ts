import { Component } from '@angular/core';
import { AvatarPictureComponent } from '../avatar';

/** The larger views: a timeline, a dashboard, settings, and the frame of a phone. */
@Component({
  selector: 'view-samples',
  imports: [AvatarPictureComponent],
  templateUrl: './views.component.html',
})
export class ViewSamplesComponent {
  protected readonly team = [
    { label: 'Im Gespräch', count: 4, colour: 'var(--presence-on-phone)' },
    { label: 'Frei', count: 3, colour: 'var(--presence-online)' },
    { label: 'Offline', count: 2, colour: 'var(--presence-offline)' },
  ];
  protected readonly hours = [9, 14, 19, 23, 26, 24, 21, 17];
  protected readonly places = [
    { icon: 'menu', label: 'Menü' },
    { icon: 'phone', label: 'Anrufe', count: 1 },
    { icon: 'persons', label: 'Kontakte' },
    { icon: 'chat', label: 'Chat', count: 7 },
  ];
}
