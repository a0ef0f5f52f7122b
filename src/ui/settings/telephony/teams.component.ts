/*
 * Shows the teams of a person and lets them be joined or left as a whole, phone by phone, or all
 * at once. Each control is reduced to a list of bookings, one per phone and team, which `book`
 * hands to a single `bindRequest`. Because they share that request, the controls are disabled
 * together while it runs and have one common error message. What is shown as booked comes from the
 * telephony info, not from the bookings sent.
 */
import { Component, computed, inject, input } from '@angular/core';
import type { TeamInfo } from '../../../api/messages/telephony-settings';
import { EntityDisplayComponent } from '../../forms/shared/entity-display.component';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { bindRequest } from '../shared/binding';
import { telephonyOf } from '../shared/telephony-of';

/**
 * One phone that joins a team (`add` true) or leaves it (`add` false). This is the unit that
 * `updateTeamDevices` takes, so larger changes are lists of these.
 */
interface Booking {
  readonly deviceId: number;
  readonly teamId: number;
  readonly add: boolean;
}

/** For which teams the user takes calls, and on which phones. */
@Component({
  selector: 'teams-settings',
  imports: [EntityDisplayComponent, TooltipDirective, TranslatePipe],
  host: { '[attr.aria-busy]': 'booking.processing()' },
  template: `
    @if (teams().length > 1) {
      <div class="setting">
        <strong>{{ 'settings.teams.all' | translate }}</strong>
        <input
          #all
          class="switch"
          type="checkbox"
          role="switch"
          [attr.aria-label]="'settings.teams.all' | translate"
          [checked]="bookedAnywhere()"
          [disabled]="booking.processing()"
          (change)="bookAll(all.checked)"
        />
      </div>
    }
    @for (team of teams(); track team.teamId) {
      <div class="setting">
        <div class="stack">
          <strong><entity-display className="Team" [disableClick]="true" [id]="team.teamId" [fallback]="'' + team.teamId" /></strong>
          @if (team.bookingAllowed && (team.bookableDevices?.length ?? 0) > 1) {
            @for (id of team.bookableDevices; track id) {
              <label class="choice">
                <input
                  #device
                  class="check"
                  type="checkbox"
                  [checked]="team.bookedDevices?.includes(id)"
                  [disabled]="booking.processing()"
                  (change)="book([{ deviceId: id, teamId: team.teamId, add: device.checked }])"
                />
                {{ nameOf(id) }}
              </label>
            }
          } @else {
            @for (id of team.bookedDevices; track id) { <small>{{ nameOf(id) }}</small> }
          }
          @if (!team.bookingAllowed) { <small>{{ 'settings.teams.fixed' | translate }}</small> }
        </div>
        @if (team.bookingAllowed) {
          <input
            #on
            class="switch"
            type="checkbox"
            role="switch"
            [text-tooltip]="(team.bookedIn ? 'settings.teams.leave' : 'settings.teams.join') | translate"
            [checked]="team.bookedIn"
            [disabled]="booking.processing() || !team.bookableDevices?.length"
            (change)="bookTeam(team, on.checked)"
          />
        }
      </div>
    }
    @if (booking.problem?.(); as problem) {
      <p class="error" role="alert">{{ problem.msg ?? (problem.key ?? '' | translate: problem.args) }}</p>
    }
  `,
  styles: `
    .stack { --gap: var(--space-1); }
    .error { color: var(--danger); padding-bottom: var(--space-3); }
  `,
})
export class TeamsComponent {
  /** 0 for the user. */
  readonly personId = input(0);

  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly info = telephonyOf(this.personId);

  protected readonly teams = computed(() => this.info()?.teamInfos ?? []);
  /**
   * A single joined team turns the common switch on. With one of three teams joined, the next
   * click therefore leaves that team rather than joining the other two.
   */
  protected readonly bookedAnywhere = computed(() => this.teams().some(({ bookedIn }) => bookedIn));
  /**
   * The source is constantly undefined since a list of bookings is an order to carry out, not a
   * stored value to show.
   */
  protected readonly booking = bindRequest<readonly Booking[]>(
    computed(() => undefined),
    async (bookings) => {
      // The updates run one after the other, and a rejected one ends the loop. If the second of
      // three fails, the first remains in effect and the third is not sent.
      for (const { deviceId, teamId, add } of bookings)
        await this.updates.updateTeamDevices(this.personId(), deviceId, teamId, add);
    },
    { errorKey: 'settings.teams.failed' },
  );

  /**
   * An unknown device and one with an empty name both fall back to the id, so a check box is not
   * left without a label.
   */
  protected nameOf(deviceId: number): string {
    return this.info()?.devices?.find(({ id }) => id === deviceId)?.name || String(deviceId);
  }

  protected bookTeam(team: TeamInfo, add: boolean): void {
    this.book(bookingsFor(team, add));
  }

  /**
   * Leaves out teams that may not be changed and those already in the wanted state. When joining,
   * with one team joined, one not joined and one fixed, only the second yields bookings.
   */
  protected bookAll(add: boolean): void {
    this.book(
      this.teams()
        .filter(({ bookingAllowed, bookedIn }) => bookingAllowed && bookedIn !== add)
        .flatMap((team) => bookingsFor(team, add)),
    );
  }

  protected book(bookings: readonly Booking[]): void {
    // An empty list starts no request. It occurs when `bookAll` finds no team to change or when a
    // team has no phones to book.
    if (bookings.length) void this.booking.set(bookings);
  }
}

/** A team is joined with all phones that it can ring. */
function bookingsFor(
  { teamId, bookedDevices = [], bookableDevices = [] }: TeamInfo,
  add: boolean,
): Booking[] {
  // Joining goes through the bookable phones, leaving through the booked ones. For team 5 with
  // phones 7 and 8 bookable and only 7 booked, joining gives two bookings and leaving gives one,
  // for phone 7. A missing list counts as empty.
  return (add ? bookableDevices : bookedDevices).map((deviceId) => ({ deviceId, teamId, add }));
}
