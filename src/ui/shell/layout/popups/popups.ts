import type { LayoutType, Space } from '../../contract/view-port';
import { appOutput } from '../calculator/area-apps';
import {
  determineAvailableWidth,
  FILL,
  firstYBelow,
  intoCalculatedSpace,
  makeSpace,
} from '../geometry/space';
import type { AppLayoutInput, AppLayoutOutput, LayoutInput, TitleBarLayoutOutput } from '../records';
import { type Bounds, type PopupBox, preserveLeftBoundaries, preserveTopBoundaries } from './boxes';
import { calculatePopupPlacement, isSmallFullscreenPopup, type PopupContext } from './placement';

export interface PopupRules {
  readonly layoutType: LayoutType;
  readonly area: Space;
  readonly desktopHost: boolean;
  readonly fullScreenAppId: string | undefined;
  readonly titleBarHeight: (app: AppLayoutInput) => number;
}

interface PlacedPopups {
  readonly appOutput: readonly AppLayoutOutput[];
  readonly titleBarOutput: readonly TitleBarLayoutOutput[];
}

/** Places each popup beside what it was opened from; the one opened last lies on top. */
export function placePopups(
  input: LayoutInput,
  popups: readonly AppLayoutInput[],
  rules: PopupRules,
): PlacedPopups {
  const apps: AppLayoutOutput[] = [];
  const titleBars: TitleBarLayoutOutput[] = [];
  for (const [index, popup] of popups.entries()) {
    const at: PopupContext = {
      popup,
      titleBarHeight: rules.titleBarHeight(popup),
      parameters: input.parameters,
      viewPort: input.viewPort,
      area: rules.area,
      desktopHost: rules.desktopHost,
    };
    const zIndex = (rules.area.zIndex ?? 0) + 2 * index + 1;
    const fullScreen = takesWholeWindow(at, rules.layoutType);
    const box = fullScreen ? wholeArea(at) : popupBox(at);
    if (!box) continue;
    const { width, height, maxHeight } = contentSize(at, box);
    const left = box.left + (fullScreen ? 0 : input.parameters.popupLeftBorderWidth);
    const top = box.top + at.titleBarHeight + (fullScreen ? 0 : input.parameters.popupTopBorderWidth);
    apps.push(
      appOutput({ area: 'Popup', fullScreenAppId: rules.fullScreenAppId }, popup, index, {
        space: makeSpace({
          position: 'fixed',
          left,
          top,
          width,
          height,
          maxHeight,
          zIndex,
        }),
        fullScreenPopup: fullScreen,
        positionDependsOnAnchor: !fullScreen && !popup.draggedTo && !!popup.popupAlignBox,
        positionDependsOnDomSize: width === undefined || height === undefined,
      }),
    );
    if (at.titleBarHeight > 0) {
      titleBars.push({
        selectedAppId: popup.id,
        appIds: [popup.id],
        area: 'Popup',
        space: makeSpace({
          position: 'fixed',
          left: box.left,
          top: box.top,
          width: box.width ?? popup.calculatedWidth,
          height: at.titleBarHeight,
          zIndex: zIndex + 1,
        }),
      });
    }
  }
  return { appOutput: apps, titleBarOutput: titleBars };
}

function takesWholeWindow(at: PopupContext, layoutType: LayoutType): boolean {
  const area = intoCalculatedSpace(at.area, at.viewPort.windowWidth, at.viewPort.windowHeight);
  const small = layoutType === 'Small' || layoutType === 'Print';
  return isSmallFullscreenPopup(
    small,
    at,
    determineAvailableWidth(area, at.viewPort.windowWidth),
    area.height ?? at.viewPort.windowHeight,
  );
}

function wholeArea({ area, viewPort }: PopupContext): PopupBox {
  const { left, top, width } = intoCalculatedSpace(area, viewPort.windowWidth, viewPort.windowHeight);
  return { left, top, width, height: FILL };
}

function popupBox(at: PopupContext): PopupBox | undefined {
  const { draggedTo, preferences } = at.popup;
  const sizes = preferences.sizes?.length ? preferences.sizes : [{}];
  if (!draggedTo) return calculatePopupPlacement(at, sizes, true);
  const { width, height } = sizes[0] ?? {};
  return { ...confineDragged(at, draggedTo), width, height };
}

/** A popup may be dragged partly out of its area, but never so far that it can't be caught again. */
export function confineDragged(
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
  const { popupLeftBorderWidth, popupRightBorderWidth, popupTopBorderWidth, popupBottomBorderWidth } =
    at.parameters;
  const frameHeight = popupTopBorderWidth + popupBottomBorderWidth + at.titleBarHeight;
  // A popup that was dragged over the edge keeps its size, or it would shrink under the pointer.
  const top = at.popup.draggedTo ? (at.area.top ?? 0) : box.top;
  const room = firstYBelow(at.area, at.viewPort.windowHeight) - top - frameHeight;
  const limit = box.maxHeight ?? at.popup.preferences.maxHeight ?? room;
  return {
    width: box.width === undefined ? undefined : box.width - popupLeftBorderWidth - popupRightBorderWidth,
    height: box.height === undefined ? undefined : Math.min(box.height - frameHeight, room),
    maxHeight: Math.min(limit, room),
  };
}
