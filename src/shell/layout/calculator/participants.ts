import type { AreaType, LayoutType } from '#ui/frame/contract/view-port';
import { type AppLayoutInput, type LayoutInput, visibleOn } from '../records';

export interface ParticipantRules {
  readonly layoutType: LayoutType;
  /** The app that the layout is about: in the center, the one last used. */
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

/** Its owner, the owner's owner, and so on. */
export function ownersOf(app: AppLayoutInput, input: LayoutInput): readonly AppLayoutInput[] {
  const owners = new Set<AppLayoutInput>();
  for (
    let owner = input.getApp(app.associateOf);
    owner && !owners.has(owner);
    owner = input.getApp(owner.associateOf)
  ) {
    owners.add(owner);
  }
  return [...owners];
}

/** On a small screen the navigation covers all but notices and the popups opened from it. */
function besideNavigation(input: LayoutInput): readonly AppLayoutInput[] {
  return input.appInput.filter(
    (app) =>
      app.areaType === 'Navigation' ||
      app.areaType === 'PopupImportant' ||
      (app.areaType === 'Popup' && ownersOf(app, input).some(({ areaType }) => areaType === 'Navigation')),
  );
}

/** Side panels that an app has opened come and go with it. */
function participants(
  input: LayoutInput,
  { layoutType, leadingApp }: ParticipantRules,
  smallOrPrint: boolean,
): readonly AppLayoutInput[] {
  const found = new Set(
    input.appInput.filter((app) => {
      if (!visibleOn(app, layoutType)) return false;
      const { areaType, associateOf, standaloneAssociate } = app;
      const independent = associateOf === undefined || areaType === 'Popup' || areaType === 'Center';
      return independent || (smallOrPrint && standaloneAssociate);
    }),
  );
  if (leadingApp) {
    const centerOwners = ownersOf(leadingApp, input).filter(({ areaType }) => areaType === 'Center');
    found.add(leadingApp);
    for (const associate of input.getAllAssociatesOf(centerOwners.at(-1) ?? leadingApp)) {
      if (visibleOn(associate, layoutType)) found.add(associate);
    }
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
