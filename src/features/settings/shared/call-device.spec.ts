import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { DataEventDispatcher } from '#foundation/contract/events';
import { NotificationService } from '#ui/frame/contract/notifications';
import { bindCallDevice } from './call-device';

it.each([
  ['another number while it is still to be typed', 'External', 'External'],
  ['what is in force in place of a phone that is gone', 'Phone', 'WebRTC'],
])('the user calls with %s', (_what, type, shown) => {
  const settings = {
    callDeviceSettings: new DataEventDispatcher({ type: 'WebRTC' }),
    callControlSettings: new DataEventDispatcher({ type }),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: CallControlSettingsService, useValue: settings },
      { provide: NotificationService, useValue: {} },
    ],
  });
  expect(TestBed.runInInjectionContext(bindCallDevice).type.value()).toBe(shown);
});
