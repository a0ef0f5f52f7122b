import type { Data } from '#api/contract/messages';
import type { AutoconfigDeviceDetails, AutoconfigDeviceRow } from '#api/messages/autoconfig-devices';
import { DarkModeHelper } from '#ui/frame/contract/dark-mode';

type Pictured = Pick<
  Data<AutoconfigDeviceRow | AutoconfigDeviceDetails>,
  'relativeLightModeImageUrl' | 'relativeDarkModeImageUrl'
>;

/** The address of a picture of the model, where the server has one; it may still fail to load. */
export function getDeviceImageUrl(phone: Pictured, baseUrl: string | undefined): string | undefined {
  const path =
    (DarkModeHelper.darkModeBool.value && phone.relativeDarkModeImageUrl) || phone.relativeLightModeImageUrl;
  return path && baseUrl ? new URL(path, baseUrl).href : undefined;
}
