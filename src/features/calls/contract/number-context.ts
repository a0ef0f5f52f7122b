import type { Data } from '#api/contract/messages';
import type { RouteSettings } from '#api/messages/routes';
import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { type NumberContext, PhonenumberHelper } from '#foundation/contract/phone-numbers';

type Info = Pick<
  Data<VoipSettingsInfoResponse>,
  'activeRouteId' | 'activeRouteNumberContext' | 'routeSettings'
>;

/** The line that the user calls with, or another one that tells how numbers are dialled here. */
function getActiveRouteSetting(info: Info | undefined): Data<RouteSettings> | undefined {
  const { routeSettings = [], activeRouteId } = info ?? {};
  return (
    routeSettings.find(({ routeId }) => routeId === activeRouteId) ??
    routeSettings.find(({ context }) => context)
  );
}

/** How the user's numbers are to be read. */
function getNumberContext(info: Info | undefined): NumberContext | undefined {
  return info?.activeRouteNumberContext ?? getActiveRouteSetting(info)?.context;
}

/** The key of the text that says whose help is called with this number; nothing for all others. */
function emergencyNumberLabel(number: string, info: Info | undefined): string | undefined {
  return PhonenumberHelper.emergencyNumberLabel(
    number,
    getNumberContext(info),
    getActiveRouteSetting(info)?.route?.fromIdentity,
  );
}

/** Numbers as the lines of the user have them. */
export const NumberContextHelper = { emergencyNumberLabel, getNumberContext };
