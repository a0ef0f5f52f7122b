import {
  type EnvironmentProviders,
  inject,
  type Provider,
  provideAppInitializer,
  provideEnvironmentInitializer,
} from '@angular/core';
import '#api/messages/all';
import { voiceOutput as voiceOutputOfUser } from '#features/calls/settings/voice-output';
import { pauseSoundForCalls } from '#features/calls/sounds/quiet-calls';
import { ApplicationLinkComponent } from '#features/people/shared/application-link.component';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { AppWindow } from '#foundation/contract/windows';
import { ContentLink } from '#ui/forms/contract/content-link';
import { RightsService } from '#ui/frame/contract/rights';
import { voiceOutput } from '#ui/widgets/playback';
import { frameServices } from '../areas/provide';
import { isGuest } from '../contract/guest';
import type { PlacementTable } from '../contract/placement';
import { layoutServices } from '../layout/provide';
import { navigationServices, navigationTable } from '../navigation/provide';
import { addressbookTable } from './addressbook-services';
import { callHelperTable } from './call-helper-services';
import { callTable } from './call-services';
import { callCenterTable } from './callcenter-services';
import { chatTable } from './chat-services';
import { diagnosticsTable } from './diagnostics-services';
import { documentationTable } from './documentation-services';
import { notificationTable } from './notification-services';
import { peopleTable } from './people-services';
import { phoneShellTable } from './phone-shell-services';
import { placeServices } from './place-services';
import { startSession } from './session-start';
import { settingsTable } from './settings-services';
import { shellTable } from './shell-services';
import { timelineTable } from './timeline-services';
import { windowTable } from './window-services';

export { WindowComponent } from '../windows/window.component';

const patienceMsecs = 5000;

const log = getLogger('Session');

/** What windows need once somebody is logged in. Each subject has a table of its own. */
export const sessionTable: PlacementTable = [
  ...shellTable,
  ...navigationTable,
  ...windowTable,
  ...settingsTable,
  ...addressbookTable,
  ...callTable,
  ...callHelperTable,
  ...callCenterTable,
  ...chatTable,
  ...peopleTable,
  ...timelineTable,
  ...notificationTable,
  ...diagnosticsTable,
  ...phoneShellTable,
  ...documentationTable,
];

/** What widgets and forms show or play with the help of a feature. */
const viewServices: Provider[] = [
  { provide: ContentLink, useValue: ApplicationLinkComponent },
  { provide: voiceOutput, useFactory: voiceOutputOfUser },
];

export function sessionServices(window: AppWindow): (Provider | EnvironmentProviders)[] {
  return [
    placeServices(window, sessionTable),
    // The Api window shows nothing.
    window === 'Api'
      ? []
      : [
          layoutServices,
          frameServices,
          navigationServices,
          viewServices,
          provideAppInitializer(awaitRights),
          provideEnvironmentInitializer(pauseSoundForCalls),
        ],
    provideEnvironmentInitializer(() => startSession(window)),
  ];
}

/** Views ask only once what the user may do, but many windows learn it from another one. */
async function awaitRights(): Promise<void> {
  // A guest has none.
  if (isGuest()) return;
  const known = inject(RightsService).onRights.awaitDefined();
  await PromiseHelper.timeoutPromise(known, patienceMsecs).catch((error) =>
    log.reason('Wait for the rights', error)(),
  );
}
