import type { SmallUiTourStep } from '../../contract/tour';

export type InfoPosition = 'Above' | 'Below' | 'Across';

export interface TourStep {
  readonly name: SmallUiTourStep;
  /** Where the texts stand, seen from the element. */
  readonly position: InfoPosition;
  /** Keys: a heading and what follows it. */
  readonly texts: readonly string[];
  /** Follows them for people who may write messages. */
  readonly chatText?: string;
  /** What must be open for it. */
  readonly opens?: 'dial' | 'openApps';
}

const step = (
  name: SmallUiTourStep,
  position: InfoPosition,
  subject: string,
  count: number,
  opens?: TourStep['opens'],
): TourStep => ({
  name,
  position,
  texts: Array.from({ length: count }, (_, i) => `tour.small.${subject}.${i + 1}`),
  opens,
});

export const tourSteps: readonly TourStep[] = [
  step('Intro', 'Across', 'intro', 2),
  step('BottomBarArea', 'Above', 'bottom-bar', 2),
  step('BottomBarAreaNav', 'Above', 'bottom-bar.nav', 2),
  {
    ...step('BottomBarAreaPresence', 'Above', 'bottom-bar.presence', 2),
    chatText: 'tour.small.bottom-bar.presence.3',
  },
  step('BottomBarAreaChat', 'Above', 'bottom-bar.chat', 2),
  step('BottomBarAreaCalls', 'Above', 'bottom-bar.calls', 2),
  step('BottomBarAreaDial', 'Above', 'bottom-bar.dial', 2),
  step('DialApp', 'Across', 'dial', 2, 'dial'),
  step('DialAppTabs', 'Below', 'dial.tabs', 2, 'dial'),
  step('DialAppSearch', 'Below', 'dial.search', 2, 'dial'),
  step('DialAppPad', 'Across', 'dial.pad', 2, 'dial'),
  step('DialAppQuickAndRedial', 'Above', 'dial.quick', 2, 'dial'),
  step('TopBarArea', 'Below', 'top-bar', 2),
  step('TopBarAreaStatus', 'Below', 'top-bar.status', 2),
  step('TopBarAreaLeft', 'Below', 'top-bar.left', 3),
  step('SwitchTabs', 'Across', 'switch-tabs', 3, 'openApps'),
  step('Outro', 'Across', 'outro', 2),
];
