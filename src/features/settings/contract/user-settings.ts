import type { Settings } from '#api/messages/users';
import type { IDataEvent } from '#foundation/contract/events';

export type UserSetting = Exclude<
  { [K in keyof Settings]: Settings[K] extends (...args: never[]) => unknown ? never : K }[keyof Settings],
  'id'
>;

/** What the server keeps in the user's own record; all else belongs into the settings store. */
export abstract class UserSettingsPersistService {
  /** With all that has been stored since the server last sent the record. */
  abstract readonly userSettings: IDataEvent<Settings>;
  /** Writes it together with what else changes at that time; fails when the server refuses it. */
  abstract schedulePersist<K extends UserSetting>(name: K, value: Settings[K]): Promise<void>;
}
