import type { IDataEvent } from '#foundation/contract/events';
import type { MediaAccess } from '#host/contract/os-integration';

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
  /** The system has a place where the user can allow it after all. */
  readonly canOpenSettings: boolean;
}

/** Where one permission comes from: the browser, or the system around the desktop application. */
export interface PermissionSource {
  readonly access: IDataEvent<MediaAccess>;
  /** Asks the user, if the system has a question for it. */
  rerequest?(): Promise<unknown>;
  openSettings?(): Promise<unknown>;
}

export type PermissionSources = Partial<Record<PermissionKey, PermissionSource>>;

export const permissionOf = (
  permissionKey: PermissionKey,
  access: MediaAccess,
  { rerequest, openSettings }: Partial<PermissionSource>,
): OsPermission => ({
  permissionKey,
  granted: access === 'Granted',
  canRerequest: access === 'Unknown' && !!rerequest,
  canOpenSettings: !!openSettings,
});

export interface FeaturePermissions {
  readonly feature: PermissionFeature;
  readonly unmet: readonly OsPermission[];
}

/** The features that need anything on this platform, each with what it still lacks. */
export function permissionsByFeature(permissions: readonly OsPermission[]): readonly FeaturePermissions[] {
  return Object.entries(features).flatMap(([feature, keys]) => {
    const needed = permissions.filter(({ permissionKey }) =>
      (keys as readonly PermissionKey[]).includes(permissionKey),
    );
    const unmet = needed.filter(({ granted }) => !granted);
    return needed.length ? [{ feature: feature as PermissionFeature, unmet }] : [];
  });
}
