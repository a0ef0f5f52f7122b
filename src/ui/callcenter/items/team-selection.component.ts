import { Component, computed, inject, signal } from '@angular/core';
import type { TeamInfo } from '../../../api/messages/telephony-settings';
import { EntityDisplayComponent } from '../../forms/shared/entity-display.component';
import { NotificationService } from '../../notifications/contract/notifications';
import { latestOf } from '../../people/shared/latest-of';
import { VoipSettingsInfoService } from '../../settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '../../settings/contract/voip-settings-update';
import { AppRef } from '../../shell/contract/layout';
import { TranslatePipe } from '../../widgets/translate';
import type { TeamSelectionSettings } from '../contract/apps';

/** Lets whoever leads the team choose where somebody takes calls, and with which profile. */
@Component({
  selector: 'team-selection-popup',
  imports: [EntityDisplayComponent, TranslatePipe],
  host: { '[attr.aria-busy]': 'saving()' },
  template: `
    <h2 class="title">{{ 'app.team-selection-popup.headline' | translate }}</h2>
    @let info = settings();
    @if (info?.editProfilesAllowed && info?.profiles?.length) {
      <label class="field">
        <span class="label">{{ 'app.team-selection-popup.profile' | translate }}</span>
        <span class="select">
          <select #profile class="input" [disabled]="saving()" (change)="loadProfile(+profile.value)">
            @for (one of info?.profiles; track one.id) {
              <option [value]="one.id" [selected]="one.id === info?.selectedProfileId">{{ one.name }}</option>
            }
          </select>
        </span>
      </label>
    }
    @for (team of teams(); track team.teamId) {
      <label class="setting">
        <entity-display className="Team" [id]="team.teamId" [disableClick]="true" />
        <input type="checkbox" role="switch" class="switch" [checked]="team.bookedIn"
          [disabled]="saving() || !team.bookingAllowed || !team.bookableDevices?.length" (change)="book(team)" />
      </label>
    } @empty { <p class="muted">{{ 'app.team-selection-popup.none' | translate }}</p> }
  `,
  styles: ':host { display: grid; gap: var(--space-3); padding: var(--space-4); }',
})
export class TeamSelectionPopupComponent {
  private readonly app = inject(AppRef) as AppRef<TeamSelectionSettings>;
  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly notifications = inject(NotificationService);
  private readonly telephony = inject(VoipSettingsInfoService);
  private readonly personId = computed(() => this.app.appSettings().personId);

  protected readonly settings = latestOf(() => this.telephony.observeVoipSettingsInfo(this.personId()));
  protected readonly teams = computed(() => this.settings()?.teamInfos ?? []);
  protected readonly saving = signal(false);

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{ width: 450 }], maxHeight: 500, stretchable: true });
  }

  /** Nobody wants to find this popup again after a restart. */
  afterAppInitialized(restoring: boolean): void {
    if (restoring) this.app.close();
  }

  protected loadProfile(profileId: number): Promise<void> {
    return this.save(() => this.updates.loadProfile(this.personId(), profileId));
  }

  protected book({ teamId, bookedIn, bookedDevices, bookableDevices }: TeamInfo): Promise<void> {
    return this.save(async () => {
      for (const deviceId of (bookedIn ? bookedDevices : bookableDevices) ?? []) {
        await this.updates.updateTeamDevices(this.personId(), deviceId, teamId, !bookedIn);
      }
    });
  }

  private async save(change: () => Promise<void>): Promise<void> {
    this.saving.set(true);
    await change().catch((error) => this.notifications.publishError(error));
    this.saving.set(false);
  }
}
