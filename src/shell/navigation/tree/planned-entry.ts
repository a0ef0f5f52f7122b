import type { UserRight } from '#api/messages/roles';
import type { AccessCheckerService } from '#ui/frame/contract/access-checker';
import type { AppType } from '#ui/frame/contract/app-type';
import type { EntryApp, NavigationEntry } from '#ui/frame/contract/navigation';
import type { WhatsNewSettings } from '../apps';

/** What decides which entries there are. */
export interface Conditions {
  hasRight(right: UserRight): boolean;
  isEnabled: AccessCheckerService['isEnabled'];
  hasMinApiVersion(version: string): boolean;
  getAppType(name: string): AppType | undefined;

  readonly hasChatUser: boolean;
  readonly hasCallDevice: boolean;
  /** There is a call-centre dashboard to look at, or the user may make one. */
  readonly hasDashboard: boolean;
  readonly desktop: boolean;
  readonly hasLocalAddressbooks: boolean;
  readonly embedded: boolean;
  /** Nobody works with this build. */
  readonly development: boolean;
  readonly experimental: boolean;
  /** The company is ourselves. */
  readonly ownServer: boolean;
  readonly whatsNew: WhatsNewSettings;
  /** The stores ask the phone apps for it. */
  readonly privacyPolicyUrl?: string;

  showPresenceWindow(): void;
  startTour(): void;
  reportError(): void;
}

/** An entry for those who may use it, as soon as its app exists. */
export interface PlannedEntry
  extends Pick<NavigationEntry, 'id' | 'iconCssClass' | 'translationKeySmall'>,
    Omit<EntryApp, 'type' | 'settings'> {
  /** The id, unless given. */
  readonly translationKey?: string;
  /** The name under which a feature registers its app. */
  readonly opens?: string;
  readonly settings?: (at: Conditions) => unknown;
  readonly right?: UserRight;
  readonly when?: (at: Conditions) => boolean;
  /** Runs in place of opening the app. */
  readonly click?: (at: Conditions) => void;
  /** Makes it a group, which is gone when nothing is left in it. */
  readonly entries?: readonly PlannedEntry[];
}

export function offeredEntries(at: Conditions, planned: readonly PlannedEntry[]): readonly NavigationEntry[] {
  return planned.flatMap((entry) => {
    const allowed = (!entry.right || at.hasRight(entry.right)) && (entry.when?.(at) ?? true);
    return (allowed && offered(at, entry)) || [];
  });
}

function offered(at: Conditions, planned: PlannedEntry): NavigationEntry | undefined {
  const { id, translationKey = id, translationKeySmall, iconCssClass, opens, click, entries } = planned;
  const common = { id, translationKey, translationKeySmall, iconCssClass };
  if (entries) {
    const subEntries = offeredEntries(at, entries);
    return subEntries.length ? { ...common, subEntries } : undefined;
  }
  const type = opens && at.getAppType(opens);
  if (click && (type || !opens)) return { ...common, clickHandler: () => click(at) };
  if (!type) return undefined;
  const { settings, area, singletonEntry } = planned;
  return { ...common, app: { type, settings: settings?.(at), area, singletonEntry } };
}
