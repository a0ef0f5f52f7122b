import { AutoconfigDeviceDetailsClientService } from '#api/clients/entities';
import type { ApiClientService } from '#api/contract/api-client';
import {
  type AutoconfigDevice,
  AutoconfigDeviceDetails,
  AutoconfigDeviceRequest,
} from '#api/messages/autoconfig-devices';
import { DaoQueryRequest, DaoUpdateRequest, type DaoUpdateResponse } from '#api/messages/data-access';
import type { ActionError } from '#ui/forms/contract/entity-screen';
import { isMacAddress, macSeparators } from './mac-address';

export interface Replacement {
  readonly oldMac: string;
  readonly newMac: string;
  /** Of the new phone, where it is another model. */
  readonly deviceType?: string;
}

const plain = (mac: string) => mac.replace(macSeparators, '').toLowerCase();

/** One replacement on each line: the old address, the new one, and perhaps the model. */
export const readReplacements = (text: string): readonly Replacement[] =>
  text.split('\n').flatMap((line) => {
    const [oldMac = '', newMac = '', ...model] = line.trim().split(/[\s;,]+/);
    // What is no address belongs to no phone, not even to one that has none.
    return oldMac
      ? { oldMac: plain(oldMac) || oldMac, newMac: plain(newMac), deviceType: model.join(' ') || undefined }
      : [];
  });

/** What the server says against it. */
const reasonIn = ({ fieldErrors, globalErrors }: DaoUpdateResponse): string | undefined => {
  const byField = [...(fieldErrors?.values() ?? [])].flatMap((entity) => [
    ...(entity.fieldErrors?.values() ?? []),
  ]);
  return [globalErrors, ...byField].flatMap((found) => found?.errors ?? [])[0]?.message;
};

/**
 * Gives the settings of old phones to those that take their places, one after the other. All of them are looked up first:
 * two phones may swap their places.
 */
export async function replaceMacs(api: ApiClientService, text: string): Promise<readonly ActionError[]> {
  const service = new AutoconfigDeviceDetailsClientService(api);
  const errors: ActionError[] = [];
  const replacements = readReplacements(text);
  const phones = await Promise.all(replacements.map(({ oldMac }) => findPhone(service, oldMac)));
  const save = (phone: AutoconfigDevice) =>
    service.update(
      DaoUpdateRequest.of({
        requestType: 'Update',
        request: new AutoconfigDeviceRequest(),
        ids: [phone.id],
        updateData: AutoconfigDeviceDetails.of({ autoconfigDevice: phone }),
        updateFields: ['macaddress', 'deviceType', "customStringFields['firmware']"],
      }),
    );
  const replaced = new Set<number>();
  /** The phone that has got its address since goes back first. */
  const giveBack = async (index: number, messageKey: string): Promise<void> => {
    const { oldMac } = replacements[index]!;
    const taker = [...replaced].find((at) => replacements[at]?.newMac === oldMac);
    if (taker !== undefined) {
      replaced.delete(taker);
      await giveBack(taker, messageKey);
    }
    await save(phones[index]!.autoconfigDevice!);
    errors.push({ subject: oldMac, messageKey });
  };
  for (const [index, { deviceType, newMac, oldMac }] of replacements.entries()) {
    const subject = oldMac;
    if (!isMacAddress(newMac)) {
      errors.push({ subject, messageKey: 'autoconfigDevice.replace.noAddress' });
      continue;
    }
    const phone = phones[index]?.autoconfigDevice?.deepCopy();
    if (!phone) {
      errors.push({ subject, messageKey: 'autoconfigDevice.replace.notFound' });
      continue;
    }
    phone.macaddress = newMac;
    phone.deviceType = deviceType ?? phone.deviceType;
    // The old model's firmware would not run on the new one.
    phone.customStringFields?.delete('firmware');
    // No two phones can have the same address, so one that gets another later gives up its own.
    const next = replacements.findIndex(
      (later, at) => at > index && later.oldMac === newMac && isMacAddress(later.newMac),
    );
    const owner = phones[next]?.autoconfigDevice;
    if (owner) await save(Object.assign(owner.deepCopy(), { macaddress: '' }));
    const answer = await save(phone);
    if (answer.success) {
      replaced.add(index);
      continue;
    }
    if (owner) await save(owner);
    await giveBack(index, reasonIn(answer) ?? 'generic.err');
  }
  return errors;
}

/** The search also finds phones that only mention the address. */
export async function findPhone(service: AutoconfigDeviceDetailsClientService, mac: string) {
  const request = new AutoconfigDeviceRequest();
  const { full = [] } = await service.query(DaoQueryRequest.of({ request, searchQuery: mac }));
  const fitting = (full as unknown as readonly AutoconfigDeviceDetails[]).filter(
    ({ autoconfigDevice }) => plain(autoconfigDevice?.macaddress ?? '') === mac,
  );
  return fitting.length === 1 ? fitting[0] : undefined;
}
