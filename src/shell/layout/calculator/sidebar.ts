import type { LayoutType } from '#ui/frame/contract/view-port';
import type { LayoutParameters } from '../parameters';
import type { AppLayoutInput, ViewPort } from '../records';
import { determineSuitableSizesWithMaxWidth } from './sizes';

/** As wide as its widest app wants, within the share of the window that side bars may take. */
export function calcSidebarWidth(
  parameters: LayoutParameters,
  layoutType: LayoutType,
  viewPort: ViewPort,
  apps: readonly AppLayoutInput[],
): number {
  const { left = 0, right = 0 } = viewPort.safeAreaInsets ?? {};
  const available = viewPort.windowWidth - Math.max(0, left) - Math.max(0, right);
  const base = Math.max(
    parameters.sidebarMinWidth,
    Math.ceil((available * parameters.sidebarWidthPercent) / 100),
  );
  const margins = 2 * calculateSidebarMargins(parameters, base);
  const offered = base - margins;
  const inner = offered * parameters.sidebarWidthFactor;
  const needed = neededWidth(apps, offered, layoutType) * parameters.sidebarWidthFactor;
  const width = needed > 0 && needed < inner ? needed : inner;
  return Math.max(parameters.sidebarMinWidth, Math.round(width + margins));
}

/** 0 when one of the apps doesn't fit, which leaves the bar at its full share. */
function neededWidth(apps: readonly AppLayoutInput[], maxWidth: number, layoutType: LayoutType): number {
  const widths = apps.map(
    ({ preferences }) =>
      determineSuitableSizesWithMaxWidth(preferences.sizes, maxWidth, layoutType)[0]?.width,
  );
  return widths.every((width) => width !== undefined && width <= maxWidth)
    ? Math.max(0, ...widths.map((width) => width ?? 0))
    : 0;
}

export function calculateSidebarMargins(parameters: LayoutParameters, width: number): number {
  const { sidebarMarginMin, sidebarMarginMax, sidebarMarginSteps, sidebarWidthMinimumMargin } = parameters;
  if (width <= sidebarWidthMinimumMargin) return sidebarMarginMin;
  const growth = (width - sidebarWidthMinimumMargin) / sidebarWidthMinimumMargin;
  const margin = growth * (sidebarMarginMax - sidebarMarginMin) + sidebarMarginMin;
  const stepped =
    sidebarMarginSteps > 1 ? Math.round(margin / sidebarMarginSteps) * sidebarMarginSteps : margin;
  return Math.min(sidebarMarginMax, Math.max(sidebarMarginMin, stepped));
}
