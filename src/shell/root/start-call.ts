import type { Data } from '#api/contract/messages';
import type { RouteSettings } from '#api/messages/routes';
import { NumberContextHelper } from '#features/calls/contract/number-context';
import type { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import type { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import { getLogger } from '#foundation/contract/logging';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { PromiseHelper } from '#foundation/contract/promises';
import type { RightsService } from '#ui/frame/contract/rights';

const log = getLogger('ActiveRoute');

/** A program that starts a call may also say by which of the user's numbers. Without it, the call is placed as well. */
export async function setActiveRouteFromNumber(
  number: string,
  { voipSettingsInfo }: Pick<VoipSettingsInfoService, 'voipSettingsInfo'>,
  settings: Pick<VoipSettingsUpdateService, 'updateActiveRoute'>,
  rights: Pick<RightsService, 'hasRight'>,
): Promise<void> {
  if (!number.trim()) return;
  if (!rights.hasRight('EditOwnVoipProfiles')) {
    log.w('User has insufficient rights to change active route')();
    return;
  }
  const { routeSettings = [], activeRouteId } = await voipSettingsInfo.awaitDefined();
  const wanted = routeSettings.find((line) => belongsTo(line, number));
  if (!wanted) log.w('None of the lines has the number from which to call')();
  else if (wanted.routeId !== activeRouteId)
    await settings.updateActiveRoute(wanted.routeId).catch((error) => log.reason('Change the line', error)());
}

const patienceMsecs = 3000;

/** A number as another program writes it, in the form that holds everywhere; a call never waits for long because of it. */
export async function inCanonicalForm(
  number: string,
  { voipSettingsInfo }: Pick<VoipSettingsInfoService, 'voipSettingsInfo'>,
): Promise<string> {
  await Promise.race([voipSettingsInfo.awaitDefined(), PromiseHelper.delay(patienceMsecs)]);
  const context = NumberContextHelper.getNumberContext(voipSettingsInfo.value);
  return PhonenumberHelper.normalizeNumberPreserveBlanks(number, context) ?? number;
}

const belongsTo = ({ route, context }: Data<RouteSettings>, number: string) =>
  [route?.preferredIdentity, route?.fromIdentity, route?.internalNumber].some(
    (own) => !!own && PhonenumberHelper.isNumberMatch(own, number.trim(), context),
  );
