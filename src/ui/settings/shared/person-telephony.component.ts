import { Component, input, signal } from '@angular/core';
import { TranslatePipe } from '../../widgets/translate';
import { ProfileComponent } from '../profile/profile.component';
import { DndComponent } from '../telephony/dnd.component';

/** How somebody else can be reached by phone, for those who may change it. */
@Component({
  selector: 'person-telephony',
  imports: [DndComponent, ProfileComponent, TranslatePipe],
  template: `
    <details (toggle)="isOpen.set(more.open)" #more>
      <summary>{{ 'settings.ofPerson' | translate }}</summary>
      @if (isOpen()) {
        <dnd-settings [personId]="personId()" />
        <profile-settings [personId]="personId()" />
      }
    </details>
  `,
  styles: 'summary { cursor: pointer; color: var(--accent); padding-block: var(--space-2); }',
})
export class PersonTelephonyComponent {
  readonly personId = input.required<number>();
  protected readonly isOpen = signal(false);
}
