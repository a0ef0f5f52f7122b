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

/** From which number the user's calls come. */
const getSourceNumber = (info: Info | undefined) => getActiveRouteSetting(info)?.route?.fromIdentity;

/** The key of the text that says whose help is called with this number; nothing for all others. */
const emergencyNumberLabel = (number: string, info: Info | undefined) =>
  PhonenumberHelper.emergencyNumberLabel(number, getNumberContext(info), getSourceNumber(info));

/** Nothing may hold back a call to such a number, whatever is known of the user's lines. */
const mayCallForHelp = (number: string, info: Info | undefined) =>
  PhonenumberHelper.mayCallForHelp(number, getNumberContext(info), getSourceNumber(info));

/** Numbers as the lines of the user have them. */
export const NumberContextHelper = { emergencyNumberLabel, getNumberContext, mayCallForHelp };
