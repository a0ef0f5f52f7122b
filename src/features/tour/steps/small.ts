import type { SmallUiTourStep } from '../contract/tour';
import type { StepApp, TourLine, TourStepDefinition } from './step';

/** A heading and what follows it, as `tour.small.SUBJECT.1` and so on. */
const step = (
  id: SmallUiTourStep,
  position: TourStepDefinition['position'],
  subject: string,
  count: number,
  more?: Partial<TourStepDefinition>,
): TourStepDefinition => {
  const [title, ...keys] = Array.from({ length: count }, (_, i) => `tour.small.${subject}.${i + 1}`);
  return { id, position, title: title!, lines: keys.map((key): TourLine => ({ key })), ...more };
};

const dialApp: StepApp = { type: 'Dial', area: 'Center', appId: 'app.dial', keepsId: true };
const openApps: StepApp = { type: 'OpenApps', area: 'Popup', anchorAppId: 'app.centerTitle' };

const presence = step('BottomBarAreaPresence', 'Above', 'bottom-bar.presence', 2);
const mayChat: TourLine = { key: 'tour.small.bottom-bar.presence.3', when: ['chat'] };

export const smallTour: readonly TourStepDefinition[] = [
  step('Intro', 'Across', 'intro', 2, { everywhere: true }),
  step('BottomBarArea', 'Above', 'bottom-bar', 2),
  step('BottomBarAreaNav', 'Above', 'bottom-bar.nav', 2),
  { ...presence, lines: [...presence.lines, mayChat] },
  step('BottomBarAreaChat', 'Above', 'bottom-bar.chat', 2, { when: 'chat' }),
  step('BottomBarAreaCalls', 'Above', 'bottom-bar.calls', 2),
  step('BottomBarAreaDial', 'Above', 'bottom-bar.dial', 4),
  step('DialApp', 'Across', 'dial', 2, {
    app: dialApp,
    subSteps: [
      step('DialAppTabs', 'Below', 'dial.tabs', 5),
      step('DialAppSearch', 'Below', 'dial.search', 2),
      step('DialAppPad', 'Across', 'dial.pad', 2),
      step('DialAppQuickAndRedial', 'Above', 'dial.quick', 2),
    ],
  }),
  step('TopBarArea', 'Below', 'top-bar', 2),
  step('TopBarAreaStatus', 'Below', 'top-bar.status', 5),
  step('TopBarAreaLeft', 'Below', 'top-bar.left', 3),
  step('SwitchTabs', 'Across', 'switch-tabs', 3, { app: openApps }),
  step('Outro', 'Across', 'outro', 2, { everywhere: true }),
];
