import { inject, type Signal, signal } from '@angular/core';
import { AutoconfigDeviceRowClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/contract/entities';
import { LoginService } from '#api/contract/login';
import { AutoconfigDeviceRequest, AutoconfigDeviceRow } from '#api/messages/autoconfig-devices';
import { RightsService } from '#ui/frame/contract/rights';
import { followRows } from '../follow-rows';

/** The user's phones that the server sets up; runs where `inject` works. */
export function ownDeskPhones(): Signal<readonly AutoconfigDeviceRow[] | undefined> {
  const personId = inject(LoginService).user.value?.userPersonId;
  const rights = inject(RightsService).onRights.value;
  const isAllowed = rights?.has('ReadOwnVoipDevices') || rights?.has('AccessVoipAutoconfigDevicePage');
  if (!personId || !isAllowed) return signal(undefined);
  const request = AutoconfigDeviceRequest.of({ personId });
  const client = new AutoconfigDeviceRowClientService(inject(ApiClientService));
  return followRows(
    () => client.observeQuery(DaoQueryRequest.of({ request, maxResults: 50 })),
    AutoconfigDeviceRow,
  );
}
