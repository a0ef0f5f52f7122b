import { CUSTOM_ELEMENTS_SCHEMA } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { BehaviorSubject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { RouteSettings } from '#api/messages/routes';
import { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { RouteStatusIndicatorComponent } from '#features/people/shared/route-status.component';
import { DataEventDispatcher } from '#foundation/contract/events';
import { PromiseHelper } from '#foundation/contract/promises';
import { TranslateService } from '#foundation/contract/texts';
import { NotificationService } from '#ui/frame/contract/notifications';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { DndKnockSettingsComponent } from './dnd-knock-settings.component';

it.each([
  ['the user, with the own message', 0, 'Bin im Termin'],
  ['somebody else, whose message stays', 7, 'Homeoffice'],
])('switches do-not-disturb on for %s', async (_, personId, newMessage) => {
  const answers: (() => void)[] = [];
  const setDnd = vi.fn(() => new Promise<void>((resolve) => answers.push(resolve)));
  const settings = (dnd: boolean) =>
    VoipSettingsInfoResponse.of({
      editProfilesAllowed: true,
      message: 'Homeoffice',
      dnd,
      routeSettings: [RouteSettings.of({ routeId: 5, message: 'Zentrale', dnd })],
    });
  const info = new BehaviorSubject(settings(false));
  const texts = { getTranslation: (key: string) => key, onLanguageChange: new DataEventDispatcher('de') };
  TestBed.configureTestingModule({
    providers: [
      { provide: VoipSettingsInfoService, useValue: { observeVoipSettingsInfo: () => info } },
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
  // Whoever is quick must not undo with one click what the other has just done.
  screen.getByRole('switch', { name: 'settings.knock' }).click();
  const expectChange = (updateType: string, ofPerson: object) => {
    const ofLine = { updateType, newDnd: true, newMessage: 'Zentrale' };
    return vi.waitFor(() =>
      expect(setDnd).toHaveBeenLastCalledWith(
        expect.objectContaining({ updateType, newDnd: true, ...ofPerson }),
        [expect.objectContaining({ routeId: 5, dndUpdate: expect.objectContaining(ofLine) })],
        undefined,
        personId,
      ),
    );
  };
  await expectChange('DndOnly', { newMessage });
  // The server may answer before it tells what holds now.
  answers[0]!();
  await PromiseHelper.delay(10);
  info.next(settings(true));
  await expectChange('DndBusyWhileTalking', {});
  fixture.destroy();
});
