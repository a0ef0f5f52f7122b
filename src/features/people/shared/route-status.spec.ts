import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { expect, it } from 'vitest';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { EntityDisplay } from '#api/messages/data-access';
import { RouteDeviceStatus, RoutePhoneStatusUpdate } from '#api/messages/phone-status';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { LayoutManager } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { PresenceService, RoutePresence } from '../contract/presence';
import { RouteStatusIndicatorComponent } from './route-status.component';

it.each([
  ['GroupRoute', 2],
  ['PersonRoute', 1],
])('a line of the kind %s has %i signs for somebody whose phone takes part', async (type, signs) => {
  const routeDeviceStatuses = [RouteDeviceStatus.of({ personId: 7, deviceStatus: 'Online' })];
  const presence = new RoutePresence(5)
    .withDisplay(EntityDisplay.of({ type }))
    .withPhoneStatus(RoutePhoneStatusUpdate.of({ routeStatus: 'Online', routeDeviceStatuses }));
  const texts = { getTranslation: (key: string) => key, onLanguageChange: new DataEventDispatcher('de') };
  TestBed.configureTestingModule({
    providers: [
      { provide: PresenceService, useValue: { observeRoutePresence: () => of(presence) } },
      { provide: LoginService, useValue: { user: new DataEventDispatcher({ userPersonId: 7 }) } },
      { provide: TranslateService, useValue: texts },
      { provide: RightsService, useValue: {} },
      { provide: LayoutManager, useValue: { openPopupOn: () => ({ unregister: () => {} }) } },
      { provide: ApiClientService, useValue: {} },
      { provide: EntityDisplayService, useValue: {} },
    ],
  });
  const fixture = TestBed.createComponent(RouteStatusIndicatorComponent);
  fixture.componentRef.setInput('routeId', 5);
  await fixture.whenStable();
  expect(fixture.nativeElement.querySelectorAll('ui-avatar')).toHaveLength(signs);
});
