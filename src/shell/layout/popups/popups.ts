import type { Space } from '#ui/frame/contract/view-port';
import { appOutput } from '../calculator/area-apps';
import { ownersOf } from '../calculator/participants';
import {
  determineAvailableWidth,
  FILL,
  firstYBelow,
  inset,
  intoCalculatedSpace,
  makeSpace,
} from '../geometry/space';
import type {
  AppLayoutInput,
  AppLayoutOutput,
  LayoutInput,
  LayoutOutput,
  TitleBarLayoutOutput,
} from '../records';
import { type Bounds, type PopupBox, preserveLeftBoundaries, preserveTopBoundaries } from './boxes';
import { calculatePopupPlacement, frameHeight, isSmallFullscreenPopup, type PopupContext } from './placement';
import { determinePopupAlignmentTargetAreaType } from './target-area';

interface PlacedPopups {
  readonly appOutput: readonly AppLayoutOutput[];
  readonly titleBarOutput: readonly TitleBarLayoutOutput[];
}

/** Places each popup beside what it was opened from; the one opened last lies on top. */
export function placePopups(
  input: LayoutInput,
  output: LayoutOutput,
  popups: readonly AppLayoutInput[],
): PlacedPopups {
  const area = output.getAreaResultByType('Popup')?.space;
  const navigation = output.getAreaResultByType('Navigation')?.space;
  const placed = { appOutput: [] as AppLayoutOutput[], titleBarOutput: [] as TitleBarLayoutOutput[] };
  if (!area) return placed;
  for (const [index, popup] of popups.entries()) {
    const titleBarHeight = popup.titleBar ? input.titleBarHeightIn('Popup') : 0;
    const { parameters, viewPort } = input;
    const at = {
      popup,
      titleBarHeight,
      parameters,
      viewPort,
      area: besideOthers(area, popup, input, output),
    };
    const overNavigation = determinePopupAlignmentTargetAreaType(popup, input, output) === 'Navigation';
    const zIndex = ((overNavigation ? navigation : area)?.zIndex ?? 0) + 2 * (index + 1);
    placePopup(at, input, output, { index, zIndex }, placed);
  }
  return placed;
}

/** Without the columns that have to stay in sight, unless the popup was opened there. */
function besideOthers(area: Space, popup: AppLayoutInput, input: LayoutInput, output: LayoutOutput): Space {
  const { windowHeight, windowWidth } = input.viewPort;
  const owners = ownersOf(popup, input);
  return input.appInput.reduce((free, app) => {
    const { besidePopups } = app.preferences;
    const space = output.getAppResult(app.id)?.space;
    if (!besidePopups || !space || owners.includes(app)) return free;
    if (besidePopups !== true) return inset(free, { right: besidePopups });
    const { left, right, width = 0 } = intoCalculatedSpace(space, windowWidth, windowHeight);
    if (width > windowWidth / 2) return free;
    return inset(free, left < right ? { left: left + width } : { right: right + width });
  }, area);
}

function placePopup(
  asked: PopupContext,
  input: LayoutInput,
  { result }: LayoutOutput,
  { index, zIndex }: { readonly index: number; readonly zIndex: number },
  placed: { appOutput: AppLayoutOutput[]; titleBarOutput: TitleBarLayoutOutput[] },
): void {
  const { popup } = asked;
  const small = result.layoutType === 'Small' || result.layoutType === 'Print';
  const fullScreen = takesWholeWindow(asked, small);
  // What covers everything needs a bar with which it can be closed.
  const at = fullScreen ? { ...asked, titleBarHeight: input.titleBarHeightIn('Popup') } : asked;
  const sizes = popup.preferences.sizes?.filter(({ on }) => !on || on.includes(result.layoutType));
  const box = fullScreen ? wholeArea(at) : popupBox(at, sizes?.length ? sizes : [{}]);
  if (!box) return;
  const { width, height, maxHeight } = contentSize(at, box);
  const left = box.left + (fullScreen ? 0 : at.parameters.popupLeftBorderWidth);
  // What takes the whole window leaves the same room as the page that it covers.
  const free = fullScreen ? at.parameters.freeAtTop : 0;
  const top = box.top + at.titleBarHeight + free + (fullScreen ? 0 : at.parameters.popupTopBorderWidth);
  const space = makeSpace({
    position: 'fixed',
    left,
    top,
    width,
    height,
    maxHeight,
    zIndex,
    overflowY: 'auto',
  });
  placed.appOutput.push(
    appOutput({ area: 'Popup', fullScreenAppId: result.fullScreenAppId }, popup, index, {
      space,
      fullScreenPopup: fullScreen,
    }),
  );
  if (at.titleBarHeight <= 0) return;
  const bar = {
    left: box.left,
    top: box.top,
    width: box.width ?? popup.calculatedWidth,
    height: at.titleBarHeight + free,
    paddingBottom: free || undefined,
  };
  placed.titleBarOutput.push({
    selectedAppId: popup.id,
    appIds: [popup.id],
    area: 'Popup',
    space: makeSpace({ position: 'fixed', ...bar, zIndex: zIndex + 1 }),
  });
}

function takesWholeWindow(at: PopupContext, small: boolean): boolean {
  const area = intoCalculatedSpace(at.area, at.viewPort.windowWidth, at.viewPort.windowHeight);
  const availableWidth = determineAvailableWidth(area, at.viewPort.windowWidth);
  return isSmallFullscreenPopup(small, at, availableWidth, area.height ?? at.viewPort.windowHeight);
}

function wholeArea({ area, viewPort }: PopupContext): PopupBox {
  const { left, top, width } = intoCalculatedSpace(area, viewPort.windowWidth, viewPort.windowHeight);
  return { left, top, width, height: FILL };
}

function popupBox(at: PopupContext, sizes: NonNullable<AppLayoutInput['preferences']['sizes']>) {
  const { draggedTo } = at.popup;
  if (draggedTo)
    return { ...confineDragged(at, draggedTo), width: sizes[0]?.width, height: sizes[0]?.height };
  // What is as wide as the window covers all of it.
  const coversAll = sizes.every(({ width = 0 }) => width >= at.viewPort.windowWidth);
  const edge = coversAll ? 0 : at.parameters.popupEdgeDistance;
  const area = inset(at.area, { left: edge, top: edge, right: edge, bottom: edge });
  return calculatePopupPlacement({ ...at, area, popup: asHighAsFits(at, area) }, sizes, true);
}

/** What is higher than the window scrolls, and still stands beside its anchor. */
function asHighAsFits(at: PopupContext, area: Space) {
  const { calculatedHeight } = at.popup;
  if (calculatedHeight === undefined) return at.popup;
  const room = roomBelow(at, area, area.top);
  return { ...at.popup, calculatedHeight: Math.min(calculatedHeight, room) };
}

/** For the app itself, when its popup begins at `top`. */
const roomBelow = (at: PopupContext, area: Space, top = 0) =>
  firstYBelow(area, at.viewPort.windowHeight) - top - frameHeight(at);

/** A popup may be dragged partly out of its area, but never so far that it can't be caught again. */
function confineDragged(
  at: PopupContext,
  to: { readonly left: number; readonly top: number },
): { left: number; top: number } {
  const bounds: Bounds = { ...at, mayLeave: true, mayLeaveLeft: true };
  return {
    left: preserveLeftBoundaries(bounds, at.popup.calculatedWidth, to.left),
    top: preserveTopBoundaries(bounds, at.popup.calculatedHeight, to.top),
  };
}

/** The box less frame and title bar, which leaves what the app itself gets. */
function contentSize(at: PopupContext, box: PopupBox): Pick<Space, 'width' | 'height' | 'maxHeight'> {
  if (box.height === FILL) return { width: box.width, height: FILL };
  const { popupLeftBorderWidth, popupRightBorderWidth } = at.parameters;
  // A popup that was dragged over the edge keeps its size, or it would shrink under the pointer.
  const room = roomBelow(at, at.area, at.popup.draggedTo ? at.area.top : box.top);
  const limit = box.maxHeight ?? at.popup.preferences.maxHeight ?? room;
  return {
    width: box.width === undefined ? undefined : box.width - popupLeftBorderWidth - popupRightBorderWidth,
    height: box.height === undefined ? undefined : Math.min(box.height - frameHeight(at), room),
    maxHeight: Math.min(limit, room),
  };
}
