import type { IDataEvent } from '../../../foundation/contract/events';
import type { MediaAccess } from '../../../host/contract/os-integration';

export type PermissionKey = 'notifications' | 'microphone' | 'camera' | 'screen';

/** What works only with permissions, in the order in which it is shown. */
const features = {
  BasicAppFunctionality: ['notifications'],
  MakeReceiveAudioCalls: ['microphone'],
  MakeReceiveVideoCalls: ['microphone', 'camera', 'screen'],
} as const satisfies Record<string, readonly PermissionKey[]>;

export type PermissionFeature = keyof typeof features;

export interface OsPermission {
  readonly permissionKey: PermissionKey;
  readonly granted: boolean;
  /** The user has not refused yet, so asking once more helps. */
  readonly canRerequest: boolean;
}

/** Where one permission comes from: the browser, or the system around the desktop application. */
export interface PermissionSource {
  readonly access: IDataEvent<MediaAccess>;
  request(): Promise<unknown>;
}

export type PermissionSources = Partial<Record<PermissionKey, PermissionSource>>;

export interface FeaturePermissions {
  readonly feature: PermissionFeature;
  readonly unmet: readonly OsPermission[];
}

/** The features that need anything on this platform, each with what it still lacks. */
export function permissionsByFeature(
  access: Partial<Record<PermissionKey, MediaAccess>>,
): readonly FeaturePermissions[] {
  return Object.entries(features).flatMap(([feature, keys]) => {
    const needed = (keys as readonly PermissionKey[]).filter((key) => access[key] !== undefined);
    const permissions = needed.map((permissionKey) => ({
      permissionKey,
      granted: access[permissionKey] === 'Granted',
      canRerequest: access[permissionKey] === 'Unknown',
    }));
    const unmet = permissions.filter(({ granted }) => !granted);
    return needed.length ? [{ feature: feature as PermissionFeature, unmet }] : [];
  });
}
