import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { BehaviorSubject, of } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { TeamInfo, VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { NotificationService } from '#ui/frame/contract/notifications';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { TeamBookingComponent } from './team-booking.component';
import { createTestStore } from './testing';

const team = (teamId: number, bookableDevices: number[], more = {}) =>
  TeamInfo.of({ teamId, bookableDevices, bookingAllowed: true, ...more });
const fiveTeams = [
  team(1, [7, 8]),
  team(2, [7], { bookedIn: true, bookedDevices: [7] }),
  team(3, [8]),
  team(4, [7], { bookingAllowed: false }),
  team(5, [7]),
];

async function showTeams(teamInfos = fiveTeams) {
  const updateTeamDevices = vi.fn(async () => {});
  const info = new BehaviorSubject(VoipSettingsInfoResponse.of({ teamInfos }));
  const displays = { get: () => undefined, getCssIcon: () => undefined, observeById: () => of() };
  const texts = { getTranslation: (key: string) => key, onLanguageChange: new DataEventDispatcher('de') };
  TestBed.configureTestingModule({
    providers: [
      { provide: VoipSettingsInfoService, useValue: { observeVoipSettingsInfo: () => info } },
      { provide: VoipSettingsUpdateService, useValue: { updateTeamDevices } },
      { provide: EntityDisplayService, useValue: displays },
      { provide: NotificationService, useValue: {} },
      { provide: SettingsStoreService, useValue: createTestStore().store },
      { provide: TranslateService, useValue: texts },
    ],
  });
  const fixture = TestBed.createComponent(TeamBookingComponent);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  return { fixture, info, updateTeamDevices };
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

it.each([
  ['switch', '1'],
  ['checkbox', '8'],
])('rings the same phones again after a break that began with a %s', async (role, name) => {
  const isIn = team(1, [7, 8, 9], { bookedIn: true, bookedDevices: [8] });
  const { fixture, info, updateTeamDevices } = await showTeams([isIn]);
  screen.getByRole(role, { name }).click();
  await fixture.whenStable();
  info.next(VoipSettingsInfoResponse.of({ teamInfos: [team(1, [7, 8, 9])] }));
  await fixture.whenStable();
  screen.getByRole('switch', { name: '1' }).click();
  await fixture.whenStable();
  expect(updateTeamDevices.mock.calls).toEqual([
    [0, 8, 1, false],
    [0, 8, 1, true],
  ]);
  fixture.destroy();
});
