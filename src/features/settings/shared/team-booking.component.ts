import { Component, computed, inject, input } from '@angular/core';
import type { TeamInfo } from '#api/messages/telephony-settings';
import { EntityDisplayComponent } from '#ui/forms/shared/entity-display.component';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { bindRequest } from './binding';
import { SettingBoxDirective } from './setting-box.directive';
import { TeamPhones } from './team-phones';
import { telephonyOf } from './telephony-of';

const phonesOf = ({ bookableDevices = [], bookedDevices = [] }: TeamInfo): readonly number[] => [
  ...new Set([...bookableDevices, ...bookedDevices]),
];

/** One team, with the phones on which its calls come. */
@Component({
  selector: 'team-booking-line',
  imports: [EntityDisplayComponent, TooltipDirective, TranslatePipe],
  host: { class: 'setting', '[attr.aria-busy]': 'booked.processing()' },
  template: `
    <div class="stack">
      <strong [id]="'team-' + team().teamId"><entity-display className="Team" [disableClick]="true" [id]="team().teamId" [fallback]="'' + team().teamId" /></strong>
      @if (team().bookingAllowed && phones().length > 1) {
        @for (id of phones(); track id) {
          <label class="choice">
            <input
              #phone
              class="check"
              type="checkbox"
              [checked]="booked.value()?.includes(id)"
              [disabled]="booked.processing()"
              (change)="book(id, phone.checked)"
            />
            {{ nameOf()(id) }}
          </label>
        }
      } @else {
        @for (id of team().bookedDevices; track id) { <small>{{ nameOf()(id) }}</small> }
      }
      @if (!team().bookingAllowed) { <small>{{ 'settings.teams.fixed' | translate }}</small> }
      @if (booked.problem?.(); as problem) {
        <small class="error" role="alert">{{ problem.msg ?? (problem.key ?? '' | translate: problem.args) }}</small>
      }
    </div>
    @if (team().bookingAllowed) {
      <input
        #on
        class="switch"
        type="checkbox"
        role="switch"
        [attr.aria-labelledby]="'team-' + team().teamId"
        [text-tooltip]="(isIn() ? 'settings.teams.leave' : 'settings.teams.join') | translate"
        [checked]="isIn()"
        [disabled]="booked.processing() || !phones().length"
        (change)="join(on.checked)"
      />
    }
  `,
  styles: '.stack { --gap: var(--space-1); }',
})
class TeamBookingLineComponent {
  readonly team = input.required<TeamInfo>();
  readonly personId = input.required<number>();
  readonly nameOf = input.required<(deviceId: number) => string>();

  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly last = inject(TeamPhones);
  protected readonly phones = computed(() => phonesOf(this.team()));
  readonly booked = bindRequest<readonly number[]>(
    computed(() => this.team().bookedDevices ?? []),
    async (wanted) => {
      const { teamId, bookedDevices: before = [] } = this.team();
      if (!wanted.length) this.last.leave(this.personId(), this.team());
      for (const id of this.phones().filter((one) => wanted.includes(one) !== before.includes(one)))
        await this.updates.updateTeamDevices(this.personId(), id, teamId, wanted.includes(id));
    },
    { errorKey: 'settings.teams.failed' },
  );
  protected readonly isIn = computed(() => !!this.booked.value()?.length);

  protected join(add: boolean): void {
    void this.booked.set(add ? this.last.toJoin(this.personId(), this.team()) : []);
  }

  protected book(id: number, add: boolean): void {
    const others = (this.booked.value() ?? []).filter((other) => other !== id);
    void this.booked.set(add ? [...others, id] : others);
  }
}

/** For which teams somebody takes calls, and on which phones. */
@Component({
  selector: 'manage-team-booking',
  imports: [SettingBoxDirective, TeamBookingLineComponent, TranslatePipe],
  providers: [TeamPhones],
  template: `
    @if (teams().length > 1) {
      <div class="setting">
        <div class="stack">
          <strong>{{ 'settings.teams.all' | translate }}</strong>
          @if (phones().length > 1) {
            @for (phone of phones(); track phone.id) {
              <label class="choice">
                <input
                  #box
                  class="check"
                  type="checkbox"
                  [checked]="phone.booked"
                  [disabled]="onePhone.processing()"
                  (change)="onePhone.set({ id: phone.id, add: box.checked })"
                />
                {{ nameOf(phone.id) }}
              </label>
            }
          }
        </div>
        <input
          class="switch"
          role="switch"
          [setting]="everywhere"
          [attr.aria-label]="'settings.teams.all' | translate"
          [disabled]="everywhere.processing()"
        />
      </div>
    }
    @for (team of teams(); track team.teamId) {
      <team-booking-line [team]="team" [personId]="personId()" [nameOf]="nameOf" />
    } @empty {
      @if (info()) { <p class="setting muted">{{ 'settings.teams.none' | translate }}</p> }
    }
  `,
  styles: '.stack { --gap: var(--space-1); }',
})
export class TeamBookingComponent {
  /** 0 for the user. */
  readonly personId = input(0);

  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly last = inject(TeamPhones);
  protected readonly info = telephonyOf(this.personId);
  protected readonly teams = computed(() => this.info()?.teamInfos ?? []);
  protected readonly everywhere = bindRequest<boolean>(
    computed(() => this.teams().some(({ bookedIn }) => bookedIn)),
    (add) => this.bookAll(add),
    { errorKey: 'settings.teams.failed' },
  );

  protected readonly onePhone = bindRequest<{ readonly id: number; readonly add: boolean }>(
    computed(() => undefined),
    ({ id, add }) => this.bookPhone(id, add),
    { errorKey: 'settings.teams.failed' },
  );
  /** Those that any team can ring; one counts as booked when all of these teams ring it. */
  protected readonly phones = computed(() => {
    const open = this.teams().filter(({ bookingAllowed }) => bookingAllowed);
    const wanted = this.onePhone.value();
    return [...new Set(open.flatMap(phonesOf))].map((id) => ({
      id,
      booked:
        wanted?.id === id
          ? wanted.add
          : open.every((team) => !phonesOf(team).includes(id) || team.bookedDevices?.includes(id)),
    }));
  });

  protected readonly nameOf = (deviceId: number) =>
    this.info()?.devices?.find(({ id }) => id === deviceId)?.name || String(deviceId);

  private async bookPhone(deviceId: number, add: boolean): Promise<void> {
    const others = this.teams().filter(
      (team) =>
        team.bookingAllowed &&
        phonesOf(team).includes(deviceId) &&
        !!team.bookedDevices?.includes(deviceId) !== add,
    );
    for (const { teamId } of others)
      await this.updates.updateTeamDevices(this.personId(), deviceId, teamId, add);
  }

  private async bookAll(add: boolean): Promise<void> {
    const others = this.teams().filter(({ bookingAllowed, bookedIn }) => bookingAllowed && bookedIn !== add);
    for (const team of others) {
      if (!add) this.last.leave(this.personId(), team);
      const phones = add ? this.last.toJoin(this.personId(), team) : (team.bookedDevices ?? []);
      for (const deviceId of phones)
        await this.updates.updateTeamDevices(this.personId(), deviceId, team.teamId, add);
    }
  }
}
