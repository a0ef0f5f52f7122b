import type { StoredSettingInfo } from '#ui/frame/contract/settings-store';

export interface StoredApp {
  readonly id: string;
  /** The name of its app type. */
  readonly type: string;
  /** Absent where the app comes as it is. */
  readonly settings?: unknown;
}

/** An arrangement of the window that the user has given a name. */
export interface CustomLayout {
  readonly label: string;
  readonly icon: string;
  /** Kept, but not offered. */
  readonly hidden?: boolean;
  /** In percent, where the application zooms by itself. */
  readonly zoom?: number;
  readonly centerApp?: StoredApp;
  readonly leftBarApps: readonly StoredApp[];
  readonly rightBarApps: readonly StoredApp[];
}

export const customLayoutsInfo: StoredSettingInfo<readonly CustomLayout[]> = {
  key: 'custom-layouts',
  storeLocation: 'Server',
  defaultValue: [],
};

export const layoutIcons = [
  'icon-star',
  'icon-phone',
  'icon-deskphone',
  'icon-headset',
  'icon-chat',
  'icon-mail',
  'icon-person',
  'icon-persons',
  'icon-company',
  'icon-book',
  'icon-calendar',
  'icon-clock',
  'icon-home',
  'icon-globe',
  'icon-chart',
  'icon-note',
  'icon-task',
  'icon-bell',
  'icon-conference',
  'icon-voicemail',
  'icon-fax',
  'icon-keypad',
  'icon-phone-missed',
  'icon-room',
  'icon-inbox',
  'icon-poll',
  'icon-key',
  'icon-list',
  'icon-location',
  'icon-route',
  'icon-tenant',
  'icon-team',
  'icon-role',
  'icon-gauge',
  'icon-video',
  'icon-link',
] as const;

const maxLabelLength = 40;

/** One that finds its way back: no other layout has it. */
export function isValidLabel(label: string, others: readonly CustomLayout[]): boolean {
  const name = label.trim();
  return name !== '' && name.length <= maxLabelLength && !others.some((other) => other.label === name);
}
