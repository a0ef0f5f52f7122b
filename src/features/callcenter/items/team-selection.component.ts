import { Component, computed, inject } from '@angular/core';
import { ProfileListComponent } from '#features/settings/shared/profile-list.component';
import { TeamBookingComponent } from '#features/settings/shared/team-booking.component';
import { telephonyOf } from '#features/settings/shared/telephony-of';
import { AppRef } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';
import type { TeamSelectionPopupSettings } from '../contract/apps';

/** Lets whoever leads the team choose where somebody takes calls, and with which profile. */
@Component({
  selector: 'team-selection-popup',
  imports: [ProfileListComponent, TeamBookingComponent, TranslatePipe],
  template: `
    <h2 class="title">{{ 'app.team-selection-popup.headline' | translate }}</h2>
    @if (settings()?.editProfilesAllowed) {
      <profile-list label="status.profile.title" [personId]="personId()" />
    }
    <manage-team-booking [personId]="personId()" />
  `,
  styles: ':host { display: block; padding: var(--space-4); }',
})
export class TeamSelectionPopupComponent {
  private readonly app = inject(AppRef) as AppRef<TeamSelectionPopupSettings>;
  protected readonly personId = computed(() => this.app.appSettings().personId);
  protected readonly settings = telephonyOf(this.personId);

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{ width: 450 }], maxHeight: 500, stretchable: true });
  }

  /** Nobody wants to find this popup again after a restart. */
  afterAppInitialized(restoring: boolean): void {
    if (restoring) this.app.close();
  }
}
