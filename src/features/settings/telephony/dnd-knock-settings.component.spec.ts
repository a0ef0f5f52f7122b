import { CUSTOM_ELEMENTS_SCHEMA } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { of } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { RouteSettings } from '#api/messages/routes';
import { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { RouteStatusIndicatorComponent } from '#features/people/shared/route-status.component';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { NotificationService } from '#ui/frame/contract/notifications';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { DndKnockSettingsComponent } from './dnd-knock-settings.component';

it.each([
  ['the user, with the own message', 0, 'Bin im Termin'],
  ['somebody else, whose message stays', 7, 'Homeoffice'],
])('switches do-not-disturb on for %s', async (_, personId, newMessage) => {
  const setDnd = vi.fn<VoipSettingsUpdateService['setDnd']>(async () => {});
  const settings = VoipSettingsInfoResponse.of({
    editProfilesAllowed: true,
    message: 'Homeoffice',
    routeSettings: [RouteSettings.of({ routeId: 5, message: 'Zentrale' })],
  });
  const texts = { getTranslation: (key: string) => key, onLanguageChange: new DataEventDispatcher('de') };
  TestBed.configureTestingModule({
    providers: [
      { provide: VoipSettingsInfoService, useValue: { observeVoipSettingsInfo: () => of(settings) } },
      { provide: VoipSettingsUpdateService, useValue: { setDnd } },
      {
        provide: CallControlSettingsService,
        useValue: { callDeviceSettings: new DataEventDispatcher({ dndMessage: 'Bin im Termin' }) },
      },
      { provide: NotificationService, useValue: {} },
      { provide: TranslateService, useValue: texts },
    ],
  });
  TestBed.overrideComponent(DndKnockSettingsComponent, {
    remove: { imports: [RouteStatusIndicatorComponent] },
    add: { schemas: [CUSTOM_ELEMENTS_SCHEMA] },
  });
  const fixture = TestBed.createComponent(DndKnockSettingsComponent);
  fixture.componentRef.setInput('personId', personId);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  screen.getByRole('switch', { name: 'settings.dnd' }).click();
  const [[person, updatesFor] = []] = setDnd.mock.calls;
  const update = { updateType: 'DndOnly', newDnd: true };
  expect([person, updatesFor?.(settings)]).toMatchObject([
    personId,
    {
      global: { ...update, newMessage },
      lines: [{ routeId: 5, dndUpdate: { ...update, newMessage: 'Zentrale' } }],
    },
  ]);
  // Whoever has written a message right before keeps it.
  const written = VoipSettingsInfoResponse.of({ ...settings, dnd: true, message: 'Gleich zurück' });
  expect(updatesFor?.(written).global?.newMessage).toBe('Gleich zurück');
  fixture.destroy();
});
