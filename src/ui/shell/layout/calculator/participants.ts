import type { AreaType, LayoutType } from '../../contract/view-port';
import { type AppLayoutInput, type LayoutInput, visibleOn } from '../records';

export interface ParticipantRules {
  readonly layoutType: LayoutType;
  /** Lets apps that were opened from a center app take part in a large layout, too. */
  readonly admitAssociates: boolean;
  /** The app that the layout is about: in the center, the one last focused. */
  readonly leadingApp: AppLayoutInput | undefined;
  readonly order: (a: AppLayoutInput, b: AppLayoutInput) => number;
}

/** The apps that this layout shows, by the area in which they stand in it. */
export function determineRelevantAppInputByAreaType(
  input: LayoutInput,
  rules: ParticipantRules,
): ReadonlyMap<AreaType, readonly AppLayoutInput[]> {
  const smallOrPrint = rules.layoutType === 'Small' || rules.layoutType === 'Print';
  const navigationOpen = input.appInput.some(({ areaType }) => areaType === 'Navigation');
  const apps =
    smallOrPrint && navigationOpen ? besideNavigation(input) : participants(input, rules, smallOrPrint);
  return Map.groupBy(apps.toSorted(rules.order), (app) => placeOf(app, input, rules.layoutType));
}

/** On a small screen the navigation covers all but notices and the popups opened from it. */
function besideNavigation(input: LayoutInput): readonly AppLayoutInput[] {
  const openedInNavigation = (app: AppLayoutInput) => {
    const seen = new Set<AppLayoutInput>();
    for (
      let owner = input.getApp(app.associateOf);
      owner && !seen.has(owner);
      owner = input.getApp(owner.associateOf)
    ) {
      if (owner.areaType === 'Navigation') return true;
      seen.add(owner);
    }
    return false;
  };
  return input.appInput.filter(
    (app) =>
      app.areaType === 'Navigation' ||
      app.areaType === 'PopupImportant' ||
      (app.areaType === 'Popup' && openedInNavigation(app)),
  );
}

function participants(
  input: LayoutInput,
  { admitAssociates, layoutType, leadingApp }: ParticipantRules,
  smallOrPrint: boolean,
): readonly AppLayoutInput[] {
  const found = new Set(
    input.appInput.filter((app) => {
      if (!visibleOn(app, layoutType)) return false;
      if (app.associateOf === undefined || app.areaType === 'Popup') return true;
      if (app.areaType === 'Center' && (admitAssociates || layoutType !== 'Large')) return true;
      return smallOrPrint && app.standaloneAssociate;
    }),
  );
  const addCenterAssociates = (id: string) => {
    for (const associate of input.getAssociatesOfId(id)) {
      if (associate.areaType !== 'Center' || found.has(associate)) continue;
      found.add(associate);
      addCenterAssociates(associate.id);
    }
  };
  for (const app of [...found]) {
    if (app.areaType === 'Center' && app !== leadingApp) addCenterAssociates(app.id);
  }
  if (leadingApp) {
    found.add(leadingApp);
    for (const associate of input.getAllAssociatesOf(leadingApp)) found.add(associate);
  }
  return [...found];
}

/** Narrow windows have fewer places, so side bars move together or into the center. */
function placeOf({ areaType }: AppLayoutInput, input: LayoutInput, layoutType: LayoutType): AreaType {
  if (areaType !== 'LeftBar' && areaType !== 'RightBar') return areaType;
  if (layoutType === 'Small' || layoutType === 'Print') return 'Center';
  const hasLeftBar = input.areaInput.some((area) => area.areaType === 'LeftBar');
  return layoutType === 'Medium' && areaType === 'RightBar' && hasLeftBar ? 'LeftBar' : areaType;
}
