import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { expect, it, vi } from 'vitest';
import {
  DataEventDispatcher,
  EventDispatcher,
  SettableDataEventDispatcher,
} from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { OsIntegrationService } from '#host/contract/os-integration';
import { NotificationService } from '#ui/frame/contract/notifications';
import { AutostartSettingComponent } from './autostart-setting.component';

it('the switch for the autostart shows what the system does, and why it refuses', async () => {
  const host = {
    autostart: new SettableDataEventDispatcher<boolean>(async () => {
      host.autostartFailure.trigger('Not allowed');
      return false;
    }),
    autostartFailure: new EventDispatcher<string>(),
    refresh: async () => host.autostart.trigger(false),
  };
  const texts = { getTranslation: (key: string) => key, onLanguageChange: new DataEventDispatcher('de') };
  TestBed.configureTestingModule({
    providers: [
      { provide: OsIntegrationService, useValue: host },
      { provide: NotificationService, useValue: {} },
      { provide: TranslateService, useValue: texts },
    ],
  });
  const fixture = TestBed.createComponent(AutostartSettingComponent);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  const box = screen.getByRole<HTMLInputElement>('switch');
  box.click();
  expect(box.checked).toBe(true);
  await vi.waitFor(() => expect(box.checked).toBe(false));
  expect(screen.getByRole('alert').textContent).toBe('Not allowed');

  host.autostart.trigger(true);
  await vi.waitFor(() => expect(box.checked).toBe(true));
});
