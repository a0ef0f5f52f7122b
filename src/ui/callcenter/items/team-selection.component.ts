import { Component, computed, inject } from '@angular/core';
import { ProfileChoiceComponent } from '../../settings/shared/profile-choice.component';
import { TeamsComponent } from '../../settings/shared/teams.component';
import { AppRef } from '../../shell/contract/layout';
import { TranslatePipe } from '../../widgets/translate';
import type { TeamSelectionSettings } from '../contract/apps';

/** Lets whoever leads the team choose where somebody takes calls, and with which profile. */
@Component({
  selector: 'team-selection-popup',
  imports: [ProfileChoiceComponent, TeamsComponent, TranslatePipe],
  template: `
    <h2 class="title">{{ 'app.team-selection-popup.headline' | translate }}</h2>
    <profile-choice label="status.profile.title" [personId]="personId()" />
    <teams-settings [personId]="personId()" />
  `,
  styles: ':host { display: block; padding: var(--space-4); }',
})
export class TeamSelectionPopupComponent {
  private readonly app = inject(AppRef) as AppRef<TeamSelectionSettings>;
  protected readonly personId = computed(() => this.app.appSettings().personId);

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{ width: 450 }], maxHeight: 500, stretchable: true });
  }

  /** Nobody wants to find this popup again after a restart. */
  afterAppInitialized(restoring: boolean): void {
    if (restoring) this.app.close();
  }
}
