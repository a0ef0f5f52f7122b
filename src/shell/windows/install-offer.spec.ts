import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { ApiClientService } from '#api/contract/api-client';
import { PlatformInfo } from '#foundation/contract/client';
import { BrowserStorageService } from '#foundation/contract/storage';
import { WindowHelper } from '#foundation/contract/windows';
import { type NewNotification, NotificationService } from '#ui/frame/contract/notifications';
import { offerInstallation } from './install-offer';

it("keeps the links of the company's own advice, and only those that lead to a page", async () => {
  vi.spyOn(PlatformInfo, 'isWindows').mockReturnValue(true);
  vi.spyOn(WindowHelper, 'inWindow').mockReturnValue(true);
  const opened = vi.spyOn(window, 'open').mockReturnValue(null);
  const publishNotification = vi.fn<(notification: NewNotification) => void>();
  TestBed.configureTestingModule({
    providers: [
      { provide: NotificationService, useValue: { publishNotification } },
      { provide: ApiClientService, useValue: { baseUrl: 'https://company.example/' } },
      {
        provide: BrowserStorageService,
        useValue: { dataEvent: () => ({ awaitTriggered: async () => true }) },
      },
    ],
  });
  const manual =
    'Get it from the <a href="https://software.example/">software centre</a><a href="javascript:x()">.</a>';
  await TestBed.runInInjectionContext(() => offerInstallation(manual));
  const { buttons, lines } = publishNotification.mock.calls[0]![0];
  expect(lines[1]).toEqual({ msg: 'Get it from the software centre.' });
  expect(buttons?.map(({ message, messageKey }) => message ?? messageKey)).toEqual([
    'software centre',
    'install.never',
  ]);
  buttons?.[0]?.run?.();
  expect(opened).toHaveBeenCalledWith('https://software.example/', '_blank', 'noopener');
});
