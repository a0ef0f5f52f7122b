import { Component, computed, effect, inject, signal } from '@angular/core';
import type { Data } from '#api/contract/messages';
import type { TeamDetails } from '#api/messages/organisation';
import { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import { getLogger } from '#foundation/contract/logging';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { EntityDisplayComponent } from '#ui/forms/shared/entity-display.component';
import { NotificationService } from '#ui/frame/contract/notifications';
import { TranslatePipe } from '#ui/widgets/translate';

const log = getLogger('TeamBooking');

/** With which of their devices the members of a team take its calls at the moment. */
@Component({
  selector: 'team-booking',
  imports: [EntityDisplayComponent, TranslatePipe],
  template: `
    @for (member of members(); track member.personId) {
      <section>
        <h3 class="label"><entity-display className="Person" [showIcon]="true" [id]="member.personId" /></h3>
        @for (device of member.devices; track device.id) {
          <div class="setting">
            <entity-display className="Device" [id]="device.id" [fallback]="('entity.Device' | translate) + ' ' + device.id" />
            <button
              class="btn btn-s"
              type="button"
              [attr.aria-busy]="processing() === device.id"
              [disabled]="processing() !== undefined"
              (click)="book(member.personId, device.id, !device.booked)"
            >
              {{ (device.booked ? 'app.team.booking.remove' : 'app.team.booking.add') | translate }}
            </button>
          </div>
        }
      </section>
    }
  `,
  styles: ':host { display: grid; gap: var(--space-4); }',
})
export class TeamBookingComponent {
  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly notifications = inject(NotificationService);
  private readonly form = inject(FormStateDirective).state;

  private readonly details = computed(() => this.form().objects()[0] as Data<TeamDetails> | undefined);
  /** The device whose change is on its way. */
  protected readonly processing = signal<number | undefined>(undefined);
  protected readonly members = computed(() => {
    const { bookableDevices, team } = this.details() ?? {};
    if (!team?.voipTeam) return [];
    return (bookableDevices ?? []).flatMap((bookable) => {
      const ids = (bookable?.deviceIds ?? []).filter((id) => id !== undefined && id > 0) as number[];
      const devices = ids.map((id) => ({ id, booked: !!team.devicesIds?.includes(id) }));
      return bookable && devices.length ? { personId: bookable.personId, devices } : [];
    });
  });

  constructor() {
    // The server tells the team anew as soon as it has changed.
    effect(() => {
      this.details();
      this.processing.set(undefined);
    });
  }

  protected async book(personId: number, deviceId: number, add: boolean): Promise<void> {
    const teamId = this.details()?.team?.id ?? 0;
    if (this.processing() !== undefined || teamId <= 0) return;
    this.processing.set(deviceId);
    try {
      await this.updates.updateTeamDevices(personId, deviceId, teamId, add);
    } catch (error) {
      this.processing.set(undefined);
      log.reason('Book a device', error)();
      this.notifications.publishError(error, { key: 'app.team.booking.failed' });
    }
  }
}
