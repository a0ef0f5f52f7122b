import type { AppRef, ScrollPosition } from '#ui/frame/contract/layout';
import type { AreaType } from '#ui/frame/contract/view-port';
import type { AppEntry } from '../state/entries';
import type { LayoutState } from '../state/layout-state';

/** What a window shows, as plain data that outlives it. */
export interface LayoutWindowState {
  readonly apps: Readonly<Record<string, AppEntry>>;
  readonly settings: Readonly<Record<string, unknown>>;
  readonly scrollPositions: Readonly<Record<string, ScrollPosition>>;
  readonly inlineSettings: Readonly<Record<string, { readonly type: string; readonly settings: unknown }>>;
  readonly surroundings: Readonly<Record<string, Surroundings>>;
}

/** What the user sees beside an app, and where its way back leads. */
interface Surroundings {
  readonly hideSidebars: boolean;
  readonly backTo?: string;
}

/** What people arrange; the window's own bars are there anyway, and the menu and notices belong to their moment. */
const kept: ReadonlySet<AreaType> = new Set(['LeftBar', 'Center', 'RightBar', 'Popup']);

/** Reads signals, so that a `computed` or an `effect` around it follows every change but scrolling. */
export function getWindowState(state: LayoutState): LayoutWindowState {
  const entries = state.store.apps().filter(({ area }) => kept.has(area));
  const refs = state.refsOf(entries);
  const inline = [...state.appRefs().values()].filter((ref) => ref.inlineApp);
  return {
    apps: Object.fromEntries(entries.map((entry) => [entry.id, withPlace(state, entry)])),
    settings: Object.fromEntries(refs.map((ref) => [ref.appId, ref.appSettings()])),
    scrollPositions: Object.fromEntries(
      refs.flatMap((ref) => {
        const position = ref.scrolling.position();
        return position ? [[ref.appId, position]] : [];
      }),
    ),
    inlineSettings: Object.fromEntries([
      ...state.restoredInlineApps,
      ...inline.map((ref) => [ref.appId, { type: ref.appType.name, settings: ref.appSettings() }] as const),
    ]),
    surroundings: Object.fromEntries(refs.map((ref) => [ref.appId, surroundingsOf(ref)])),
  };
}

function surroundingsOf({ backToTarget, hideSidebars }: AppRef): Surroundings {
  const target = backToTarget();
  return {
    hideSidebars: hideSidebars(),
    backTo: typeof target === 'object' ? target.appId : undefined,
  };
}

/** What a popup stands beside is gone after a restart, so it keeps the place it has. */
function withPlace(state: LayoutState, entry: AppEntry): AppEntry {
  if (entry.area !== 'Popup' || entry.popupBox) return entry;
  const { titleBarOutput } = state.results.output.result;
  const bar = titleBarOutput.find(({ selectedAppId }) => selectedAppId === entry.id)?.space;
  const { left, top } = bar ?? state.results.output.getAppResult(entry.id)?.space ?? {};
  return left === undefined || top === undefined ? entry : { ...entry, popupBox: { left, top } };
}

/** What belongs to an app of the center would bring that one to the front for a moment. */
const isBesideCenter = ({ area, associateOf }: AppEntry) =>
  associateOf === undefined && (area === 'LeftBar' || area === 'RightBar');

type Fields = Readonly<Record<string, unknown>>;

export const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const fieldsOf = (value: unknown): Fields => (isFields(value) ? value : {});
const numberOr = <T>(value: unknown, fallback: T) => (Number.isFinite(value) ? (value as number) : fallback);

/**
 * What is usable of a stored state, which may be damaged or from another version. What was in sight comes first, and
 * owners before their apps.
 */
export function readWindowState(stored: unknown): LayoutWindowState {
  const { apps, inlineSettings, scrollPositions, settings, surroundings } = fieldsOf(stored);
  const entries = new Map(
    Object.entries(fieldsOf(apps)).flatMap(([id, value]) => {
      const entry = readEntry(id, value);
      return entry ? [[id, entry]] : [];
    }),
  );
  const ordered = new Map<string, AppEntry>();
  const add = (entry: AppEntry | undefined, below: readonly AppEntry[] = []) => {
    if (!entry || ordered.has(entry.id) || below.includes(entry)) return;
    add(entries.get(entry.associateOf ?? ''), [...below, entry]);
    ordered.set(entry.id, entry);
  };
  const byFocus = [...entries.values()].sort((a, b) => b.lastFocusTimeMs - a.lastFocusTimeMs);
  for (const entry of [...byFocus.filter(isBesideCenter), ...byFocus]) add(entry);
  return {
    apps: Object.fromEntries(ordered),
    settings: fieldsOf(settings),
    scrollPositions: fieldsOf(scrollPositions) as LayoutWindowState['scrollPositions'],
    inlineSettings: fieldsOf(inlineSettings) as LayoutWindowState['inlineSettings'],
    surroundings: Object.fromEntries(
      Object.entries(fieldsOf(surroundings)).map(([id, value]) => {
        const { backTo, hideSidebars } = fieldsOf(value);
        return [
          id,
          { hideSidebars: hideSidebars === true, backTo: typeof backTo === 'string' ? backTo : undefined },
        ];
      }),
    ),
  };
}

function readEntry(id: string, value: unknown): AppEntry | undefined {
  const {
    area,
    associateOf,
    createdAt,
    lastFocusTimeMs,
    popupBox,
    sortValue,
    standaloneAssociate,
    type,
    userMinimized,
  } = fieldsOf(value);
  if (!id || typeof type !== 'string' || !kept.has(area as AreaType)) return undefined;
  const { left, top } = fieldsOf(popupBox);
  return {
    id,
    type,
    area: area as AreaType,
    associateOf: typeof associateOf === 'string' ? associateOf : undefined,
    standaloneAssociate: standaloneAssociate === true,
    userMinimized: userMinimized === true,
    // A clock that was ahead must not keep an app in front for ever.
    lastFocusTimeMs: Math.min(Date.now(), numberOr(lastFocusTimeMs, 0)),
    sortValue: numberOr(sortValue, 0),
    createdAt: numberOr(createdAt, 0),
    popupBox:
      Number.isFinite(left) && Number.isFinite(top)
        ? { left: left as number, top: top as number }
        : undefined,
  };
}
