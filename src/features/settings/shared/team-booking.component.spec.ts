import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { of } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { TeamInfo, VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { NotificationService } from '#ui/frame/contract/notifications';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { TeamBookingComponent } from './team-booking.component';

async function showTeams() {
  const updateTeamDevices = vi.fn(async () => {});
  const team = (teamId: number, bookableDevices: number[], more = {}) =>
    TeamInfo.of({ teamId, bookableDevices, bookingAllowed: true, ...more });
  const teamInfos = [
    team(1, [7, 8]),
    team(2, [7], { bookedIn: true, bookedDevices: [7] }),
    team(3, [8]),
    team(4, [7], { bookingAllowed: false }),
    team(5, [7]),
  ];
  const info = VoipSettingsInfoResponse.of({ teamInfos });
  const displays = { get: () => undefined, getCssIcon: () => undefined, observeById: () => of() };
  const texts = { getTranslation: (key: string) => key, onLanguageChange: new DataEventDispatcher('de') };
  TestBed.configureTestingModule({
    providers: [
      { provide: VoipSettingsInfoService, useValue: { observeVoipSettingsInfo: () => of(info) } },
      { provide: VoipSettingsUpdateService, useValue: { updateTeamDevices } },
      { provide: EntityDisplayService, useValue: displays },
      { provide: NotificationService, useValue: {} },
      { provide: TranslateService, useValue: texts },
    ],
  });
  const fixture = TestBed.createComponent(TeamBookingComponent);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  return { fixture, updateTeamDevices };
}

it('names the team at its switch, whether it is on or off', async () => {
  const { fixture } = await showTeams();
  const switches = screen.getAllByRole<HTMLInputElement>('switch', { name: /^\d$/ });
  expect(switches.map(({ checked }) => checked)).toEqual([false, true, false, false]);
  fixture.destroy();
});

it('books one phone into all teams that can ring it and that the user may join', async () => {
  const { fixture, updateTeamDevices } = await showTeams();
  screen.getAllByRole('checkbox', { name: '7' })[0]!.click();
  await fixture.whenStable();
  expect(updateTeamDevices.mock.calls).toEqual([
    [0, 7, 1, true],
    [0, 7, 5, true],
  ]);
  fixture.destroy();
});
