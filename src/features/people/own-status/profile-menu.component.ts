import { CdkMenu, CdkMenuItem, CdkMenuItemRadio, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed, inject } from '@angular/core';
import { UnifiedSettingsService } from '#features/settings/contract/settings-app';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import { UnsavedSettings } from '#features/settings/shared/unsaved-settings';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';

/** The telephony profile that holds, with a star once something was changed in it, and all others one click away. */
@Component({
  selector: 'profile-menu',
  imports: [CdkMenu, CdkMenuItem, CdkMenuItemRadio, CdkMenuTrigger, TranslatePipe],
  template: `
    @if (selected(); as profile) {
      <button
        class="btn btn-quiet btn-s"
        type="button"
        [attr.aria-label]="'people.ownStatus.profile' | translate: profile.name"
        [cdkMenuTriggerFor]="menu"
      >
        <span class="cut">{{ profile.name }}{{ voip()?.statusModified ? ' *' : '' }}</span>
        <i class="icon icon-chevron-down icon-s" aria-hidden="true"></i>
      </button>
    }
    <ng-template #menu>
      <div class="popup menu" cdkMenu>
        @for (profile of voip()?.profiles; track profile.id) {
          <button
            class="menu-item"
            type="button"
            cdkMenuItemRadio
            [cdkMenuItemChecked]="profile === selected()"
            (cdkMenuItemTriggered)="load(profile.id)"
          >
            <i [class]="'icon icon-check' + (profile === selected() ? '' : ' unseen')" aria-hidden="true"></i>{{ profile.name }}
          </button>
        }
        @if (settings) {
          <button class="menu-item" type="button" cdkMenuItem (cdkMenuItemTriggered)="settings.openProfileOnly()">
            <i class="icon icon-profile" aria-hidden="true"></i>{{ 'people.ownStatus.profiles' | translate }}
          </button>
        }
      </div>
    </ng-template>
  `,
  styles: `
    /* The sentence beside it is the one to be cut. */
    :host { display: flex; flex: none; max-width: 8rem; }
    .btn { max-width: 100%; }
    .unseen { visibility: hidden; }
  `,
})
export class ProfileMenuComponent {
  protected readonly settings = inject(UnifiedSettingsService, { optional: true });
  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly notifications = inject(NotificationService);
  private readonly unsaved = inject(UnsavedSettings);
  private readonly canEdit = inject(RightsService).hasRight('EditOwnVoipProfiles');
  protected readonly voip = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  /** Nothing where there is nothing to choose. */
  protected readonly selected = computed(() => {
    const { profiles = [], selectedProfileId } = this.voip() ?? {};
    return this.canEdit && profiles.length > 1
      ? profiles.find(({ id }) => id === selectedProfileId)
      : undefined;
  });

  protected async load(id: number): Promise<void> {
    if (!(await this.unsaved.mayChangeProfile(0))) return;
    this.updates
      .loadProfile(0, id)
      .catch((error) => this.notifications.publishError(error, { key: 'profile.load.failed' }));
  }
}
