import { inject } from '@angular/core';
import { organisationApps } from '#features/admin-organisation/contract/apps';
import { telephonyApps } from '#features/admin-telephony/contract/apps';
import { callbackRequestsApp } from '#features/call-screens/contract/callbacks';
import { liveCallStatsApp } from '#features/callcenter/contract/apps';
import { registerEntityApps } from '#ui/forms/contract/entity-screen';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';

/** Lets a window find the screens of people, lines and all else that the server keeps. */
export const registerEntities = () =>
  registerEntityApps(
    inject(TypeRegistryService),
    ...organisationApps,
    ...telephonyApps,
    callbackRequestsApp,
    liveCallStatsApp,
  );
