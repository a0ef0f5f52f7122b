import { Component, input, signal } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { ProfileEditorComponent } from '../profile/profile-editor.component';
import { DndKnockSettingsComponent } from '../telephony/dnd-knock-settings.component';
import { UnsavedBarComponent } from './unsaved-bar.component';

/** How somebody else can be reached by phone, for those who may change it. */
@Component({
  selector: 'person-telephony',
  imports: [DndKnockSettingsComponent, ProfileEditorComponent, TranslatePipe, UnsavedBarComponent],
  template: `
    <details (toggle)="wasOpened.set(true)">
      <summary>{{ 'settings.ofPerson' | translate }}</summary>
      @if (wasOpened()) {
        <dnd-knock-settings [personId]="personId()" />
        <profile-editor [personId]="personId()" />
        <unsaved-bar [personId]="personId()" />
      }
    </details>
  `,
  styles: `
    summary { cursor: pointer; color: var(--accent); padding-block: var(--space-2); }
    unsaved-bar { position: sticky; bottom: calc(-1 * var(--space-4)); z-index: 1; padding-inline: 0; }
  `,
})
export class PersonTelephonyComponent {
  readonly personId = input.required<number>();
  /** Whoever folds it away keeps what is typed there. */
  protected readonly wasOpened = signal(false);
}
