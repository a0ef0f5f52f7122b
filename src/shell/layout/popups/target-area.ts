import type { AreaType } from '#ui/frame/contract/view-port';
import { ownersOf } from '../calculator/participants';
import { intoCalculatedSpace } from '../geometry/space';
import type { AppLayoutInput, LayoutInput, LayoutOutput } from '../records';
import { boxesOverlap } from './boxes';

/** The part of the window in which a popup was opened, also through other popups; or else where it points. */
export function determinePopupAlignmentTargetAreaType(
  popup: AppLayoutInput,
  input: LayoutInput,
  output: LayoutOutput,
): AreaType | undefined {
  const owner = ownersOf(popup, input).find(({ areaType }) => areaType !== 'Popup');
  const placed = owner && output.getAppResult(owner.id);
  if (placed) return placed.area;
  const { windowHeight, windowWidth } = input.viewPort;
  const under = output.result.areaOutput
    .filter(({ areaType, space }) => space && areaType !== 'Popup' && areaType !== 'PopupImportant')
    .sort((a, b) => (b.space?.zIndex ?? 0) - (a.space?.zIndex ?? 0));
  return under.find(
    ({ space }) =>
      space && boxesOverlap(intoCalculatedSpace(space, windowWidth, windowHeight), popup.popupAlignBox),
  )?.areaType;
}
