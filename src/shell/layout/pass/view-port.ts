import { PlatformInfo } from '#foundation/contract/client';
import { DesktopShellFlags, MobileNativeHelper } from '#foundation/platform/shell';
import { UrlHelper } from '#foundation/platform/url';
import type { Insets, Size } from '#ui/frame/contract/view-port';
import { ScrollbarMetrics } from '../geometry/scrollbar-metrics';
import { unzoomed } from '../parameters';
import { type ViewPort } from '../records';

/** What the page tells of itself, in its own pixels. */
export interface PageMeasures {
  readonly size: Size;
  /** Without what an on-screen keyboard covers. */
  readonly visualSize?: Size;
  readonly orientation?: { readonly type?: string; readonly angle?: number };
  readonly scrollbarWidth: number;
  readonly scrollbarWidthThin: number;

  readonly print: boolean;
  readonly mobile: boolean;
  readonly desktopHost: boolean;
  readonly phoneShell?: 'ios' | 'android';
}

export function measurePage(): PageMeasures {
  const { innerWidth: width, innerHeight: height, visualViewport, screen } = window;
  const { nativeAndroid, nativeIos } = MobileNativeHelper;
  return {
    size: { width, height },
    visualSize: visualViewport ? visibleSize(visualViewport) : undefined,
    orientation: screen.orientation,
    scrollbarWidth: ScrollbarMetrics.getScrollbarWidth(),
    scrollbarWidthThin: ScrollbarMetrics.getScrollbarWidthThin(),
    print: UrlHelper.isCurrentQueryParameterTrue('print'),
    mobile: PlatformInfo.isMobile(),
    desktopHost: DesktopShellFlags.desktopHost,
    phoneShell: nativeIos ? 'ios' : nativeAndroid ? 'android' : undefined,
  };
}

/** Somebody who looks closer sees less of the page, too, but nothing covers it. */
const visibleSize = ({ height, scale, width }: VisualViewport): Size => ({
  width: width * scale,
  height: height * scale,
});

/** Lengths as the layout sees them: the zoom makes everything larger, and so the window smaller. */
export function createViewPort(
  page: PageMeasures,
  insets: Insets | undefined,
  zoomPercentage = 100,
): ViewPort {
  const scaled = (length: number) => unzoomed(length, zoomPercentage);
  const scaledSize = ({ width, height }: Size) => ({ width: scaled(width), height: scaled(height) });
  const keyboardHeight = keyboardHeightOf(page, insets);
  const { width: windowWidth, height: windowHeight } = scaledSize(page.size);
  return {
    windowWidth,
    windowHeight,
    visualViewportSize: scaledSize(page.visualSize ?? page.size),
    safeAreaInsets: insets && {
      top: scaled(insets.top),
      bottom: scaled(insets.bottom),
      left: scaled(insets.left),
      right: scaled(insets.right),
    },
    scrollbarWidth: scaled(page.scrollbarWidth),
    scrollbarWidthThin: scaled(page.scrollbarWidthThin),
    zoomPercentage,
    portrait: page.mobile ? isPortrait(page.orientation) : undefined,
    print: page.print,
    desktopHost: page.desktopHost,
    keyboardVisible: keyboardHeight > 0,
    keyboardPartOfInsets: page.phoneShell === 'android',
    keyboardHeight: scaled(keyboardHeight),
  };
}

/** 0 without a keyboard. Only the phone shells resize their page so that it can be told. */
function keyboardHeightOf(
  { phoneShell, size, visualSize }: PageMeasures,
  insets: Insets | undefined,
): number {
  if (phoneShell === 'android') return (insets?.bottom ?? 0) > 100 ? (insets?.bottom ?? 0) : 0;
  const covered = size.height - (visualSize?.height ?? size.height);
  // Below 100 it is the bar with suggestions that belongs to a hardware keyboard.
  return phoneShell === 'ios' && covered > 100 ? covered : 0;
}

function isPortrait({ type, angle }: NonNullable<PageMeasures['orientation']> = {}): boolean | undefined {
  if (type) return /^(portrait|landscape)-/.test(type) ? type.startsWith('portrait') : undefined;
  if (angle === undefined || angle % 90 !== 0) return undefined;
  return angle % 180 === 0;
}
