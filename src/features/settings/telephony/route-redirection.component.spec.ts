import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { EMPTY } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { LoginService } from '#api/contract/login';
import { Route } from '#api/messages/routes';
import { PresenceService } from '#features/people/contract/presence';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { noRedirects } from '../shared/redirects';
import { RouteRedirectionComponent } from './route-redirection.component';

it('saves what the user has changed, also after a refusal, but no name for a number unless that is to be removed, and leaves what was stored elsewhere meanwhile', async () => {
  const updateRoutes = vi.fn(async () => {}).mockRejectedValueOnce(new Error('Not now'));
  const onRights = new DataEventDispatcher<ReadonlySet<string>>(new Set());
  const texts = { getTranslation: (key: string) => key, onLanguageChange: new DataEventDispatcher('de') };
  TestBed.configureTestingModule({
    providers: [
      { provide: VoipSettingsUpdateService, useValue: { updateRoutes } },
      { provide: NotificationService, useValue: { publishError: vi.fn() } },
      { provide: LoginService, useValue: { user: new DataEventDispatcher({ userPersonId: 4 }) } },
      { provide: RightsService, useValue: { onRights } },
      { provide: TranslateService, useValue: texts },
      { provide: PresenceService, useValue: { observePresenceList: () => EMPTY } },
    ],
  });
  const fixture = TestBed.createComponent(RouteRedirectionComponent);
  fixture.componentRef.setInput('route', Route.of({ id: 5, answeringMachineId: 7 }));
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  const busy = screen.getByRole<HTMLSelectElement>('combobox', { name: 'redirect.Busy' });
  busy.value = 'AnsweringMachine';
  busy.dispatchEvent(new Event('change'));
  const elsewhere = { privateIdentity: 'true', dndDestination: '100' };
  fixture.componentRef.setInput('route', Route.of({ id: 5, answeringMachineId: 7, ...elsewhere }));
  await fixture.whenStable();
  const press = async (name: string) => {
    screen.getByRole('button', { name }).click();
    await fixture.whenStable();
  };
  const write = async (number: string, place = 0) => {
    const field = screen.getAllByRole<HTMLInputElement>('textbox', { name: 'redirect.number' })[place]!;
    field.value = number;
    field.dispatchEvent(new Event('input'));
    await fixture.whenStable();
  };
  const saveWith = async (number: string) => {
    await write(number);
    await press('generic.save');
  };
  await saveWith('Sofia');
  expect([screen.getByRole('alert').textContent, updateRoutes.mock.calls]).toEqual(['settings.noNumber', []]);
  await saveWith('146');
  await saveWith('146');
  expect(updateRoutes).toHaveBeenCalledTimes(2);
  const changes = { busyAnsweringMachine: true, dndDestination: '146' };
  expect(updateRoutes).toHaveBeenLastCalledWith(0, new Map([[5, changes]]));

  await press('generic.edit');
  const unavailable = screen.getByRole<HTMLSelectElement>('combobox', { name: 'redirect.Unavailable' });
  unavailable.value = 'Number';
  unavailable.dispatchEvent(new Event('change'));
  await fixture.whenStable();
  await write('Sofia', 1);
  await saveWith('147');
  expect([screen.getByRole('alert').textContent, updateRoutes.mock.calls.length]).toEqual([
    'settings.noNumber',
    2,
  ]);
  await press('route-redirection.clear');
  await press('generic.save');
  expect(updateRoutes).toHaveBeenLastCalledWith(0, new Map([[5, expect.objectContaining(noRedirects)]]));

  // Whose calls that are is for others to change only with a right.
  const hasRules = () => !!screen.queryByText('redirect.more');
  await press('generic.edit');
  const own = hasRules();
  fixture.componentRef.setInput('personId', 5);
  await fixture.whenStable();
  const without = hasRules();
  onRights.trigger(new Set(['AdminVoipRouteSettings']));
  await fixture.whenStable();
  expect([own, without, hasRules()]).toEqual([true, false, true]);
  fixture.destroy();
});
