import type { StepApp, TourLine, TourStepDefinition } from './step';

/** The id is the key of the heading; the lines follow it as `ID.1` and so on. */
const step = (
  id: string,
  lines: readonly Partial<TourLine>[],
  more?: Partial<Omit<TourStepDefinition, 'lines'>>,
): TourStepDefinition => ({
  id,
  title: id,
  lines: lines.map((line, index) => ({ key: `${id}.${index + 1}`, ...line })),
  ...more,
});

const plain = {};
const icon = (name: string, ...when: NonNullable<TourLine['when']>) => ({ sign: `icon icon-${name}`, when });
const presence = (name: string) => ({ sign: `presence presence-${name}` });

const statusPanel: StepApp = {
  type: 'PhoneStatusPanelComponent',
  area: 'Popup',
  anchorAppId: 'app.status',
};
const menu: StepApp = { type: 'NavigationComponent', area: 'Navigation', appId: 'navigation', keepsId: true };

/** Shows an example to the tour, whatever its settings. */
const exampleTimeline: StepApp = {
  type: 'Timeline',
  area: 'Center',
  appId: 'tour-general.timeline',
  settings: { timelineType: 'OneOnOne', filter: {} },
};

export const statusTour: readonly TourStepDefinition[] = [
  step('general.status', [plain, { when: ['pointer'] }, { when: ['touch'] }]),
  step('general.status.panel', [plain], {
    app: statusPanel,
    subSteps: [
      step('general.status.phone', [
        presence('online'),
        presence('ringing'),
        presence('phone'),
        presence('dnd'),
        presence('offline'),
      ]),
      step(
        'general.status.chat',
        [presence('online'), presence('away'), presence('dnd'), presence('offline'), plain],
        { when: 'chat' },
      ),
      step('general.status.device', [
        plain,
        icon('headset'),
        icon('deskphone'),
        icon('mobile'),
        icon('phone-out'),
      ]),
      step('general.status.profile', [plain]),
      step('general.status.history', [plain, plain]),
    ],
  }),
];

/** Goes through the main window as one meets it: first oneself, then the others, then what happens. */
export const generalTour: readonly TourStepDefinition[] = [
  step('general.intro', [plain, { when: ['pointer'] }], { everywhere: true }),
  ...statusTour,
  step('general.presence', [{ when: ['chat'] }, { when: ['noChat'] }, plain], {
    app: { type: 'PresenceAppComponent', area: 'LeftBar', appId: 'app.presence' },
    subSteps: [
      step(
        'general.presence.contact',
        [plain, { when: ['pointer'] }, { when: ['touch'] }, { when: ['chat'] }],
        { example: true },
      ),
      step('general.presence.filter', [plain, { when: ['chat'] }], { at: 'PresenceAppComponent.filter' }),
      step('general.presence.invite', [plain], { at: 'PresenceAppComponent.create' }),
    ],
  }),
  step('general.rooms', [plain, plain], {
    when: 'rooms',
    app: { type: 'RoomsAppComponent', area: 'LeftBar', appId: 'app.rooms' },
    subSteps: [step('general.rooms.create', [plain], { at: 'RoomsAppComponent.create' })],
  }),
  step('general.events', [{ when: ['chat'] }, { when: ['noChat'] }], {
    example: true,
    subSteps: [step('general.events.accept', [plain, icon('headset'), icon('deskphone')], { example: true })],
  }),
  step(
    'general.timeline',
    [{ when: ['chat'] }, { when: ['noChat'] }, icon('person'), icon('room', 'chat', 'rooms')],
    {
      app: exampleTimeline,
    },
  ),
  step('general.globalSearch', [{ when: ['rooms'] }, { when: ['noRooms'] }, plain]),
  step('general.views', [
    plain,
    icon('persons'),
    icon('chat', 'chat'),
    icon('phone'),
    icon('layout'),
    { when: ['desktop'] },
  ]),
  step('general.menu', [plain, icon('gauge', 'dashboard'), icon('logout')], {
    app: menu,
    subSteps: [step('general.documentation', [plain]), step('general.settings', [plain])],
  }),
  step('general.settings.app', [plain, icon('headset'), icon('bell')], {
    app: { type: 'UnifiedSettingsApp', area: 'Center' },
  }),
  step('general.end', [plain], { app: menu }),
];
