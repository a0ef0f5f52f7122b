import { Injectable } from '@angular/core';
import type { TeamInfo } from '#api/messages/telephony-settings';
import { injectSetting, type StoredSettingInfo } from '#ui/frame/contract/settings-store';

const lastPhones: StoredSettingInfo<Readonly<Record<string, readonly number[]>>> = {
  key: 'teams.lastPhones',
  storeLocation: 'Server',
  defaultValue: {},
};

/** Whoever takes a break from a team comes back with the phones from before. */
@Injectable()
export class TeamPhones {
  private readonly last = injectSetting(lastPhones);

  /** All that it can ring, for who was never in. */
  toJoin(personId: number, { teamId, bookableDevices = [] }: TeamInfo): readonly number[] {
    const last = this.last.value[`${personId}/${teamId}`]?.filter((id) => bookableDevices.includes(id));
    return last?.length ? last : bookableDevices;
  }

  leave(personId: number, { teamId, bookedDevices = [] }: TeamInfo): void {
    void this.last.update((all) => ({ ...all, [`${personId}/${teamId}`]: bookedDevices }));
  }
}
