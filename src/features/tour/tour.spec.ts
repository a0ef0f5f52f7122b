import { Component, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { UserRight } from '#api/messages/roles';
import { CallControlService } from '#features/calls/contract/calls';
import { createTestStore } from '#features/settings/shared/testing';
import { DataEventDispatcher } from '#foundation/contract/events';
import { appTypeOf, openTestWindow } from '#shell/layout/testing';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { TourService } from './contract/tour';
import { loadTourSteps, type Situation, type StepApp, type TourStepDefinition } from './steps/step';
import { TourServiceImpl } from './tour-service';

const definition = vi.hoisted(() => ({ steps: [] as unknown[], closePopup: () => {} }));
vi.mock('./tours', () => ({
  tours: { General: definition.steps, Status: [], Small: definition.steps },
  openTourPopup: () => definition.closePopup,
}));

const step = (id: string, more?: Partial<TourStepDefinition>): TourStepDefinition => ({
  id,
  title: id,
  lines: [],
  ...more,
});

@Component({ template: '<button tour-step="inside">Inside</button>' })
class RoomApp {
  protected readonly app = inject(AppRef);
}

const rooms: StepApp = { type: 'Rooms', area: 'Center', appId: 'rooms' };

beforeEach(() => {
  // Without a layout, nothing would ever be visible.
  vi.spyOn(Element.prototype, 'getClientRects').mockReturnValue([new DOMRect()] as unknown as DOMRectList);
});
afterEach(() => {
  definition.steps.length = 0;
  document.body.replaceChildren();
  TestBed.resetTestingModule();
  vi.restoreAllMocks();
});

async function setUp(steps: readonly TourStepDefinition[], html = '', rights: readonly UserRight[] = []) {
  definition.steps.push(...steps);
  const provide = (key: unknown, useValue: object) => ({ provide: key, useValue });
  const ownActiveCalls = new DataEventDispatcher<object>();
  const window = await openTestWindow([
    provide(SettingsStoreService, createTestStore().store),
    provide(NotificationService, {}),
    provide(CallControlService, { ownActiveCalls }),
    provide(RightsService, { onRights: new DataEventDispatcher(new Set(rights)) }),
    { provide: TourService, useClass: TourServiceImpl },
  ]);
  window.registry.addAppType(appTypeOf(RoomApp, 'Rooms'));
  document.body.insertAdjacentHTML('beforeend', html);
  const tour = TestBed.inject(TourService);
  const isOpen = () => window.layout.getAllAppRefs('Center').length > 0;
  const ring = (personalCallDirection: string) =>
    ownActiveCalls.trigger({ calls: [{ state: 'Ringing', personalCallDirection }] });
  return { ...window, tour, isOpen, ring };
}

const anchor = (...names: string[]) => names.map((name) => `<i tour-step="${name}"></i>`).join('');

describe('the tour', () => {
  it('passes over what is not there, in both directions, and stays where there is nothing more', async () => {
    const steps = ['gone', 'first', 'gone too', 'gone as well', 'last', 'also gone'].map((id) => step(id));
    const { tour } = await setUp(steps, anchor('first', 'another last'));
    await tour.start();
    expect(tour.step()).toBe('first');
    await tour.proceed(1);
    expect(tour.step()).toBe('last');
    await tour.proceed(1);
    expect(tour.step()).toBe('last');
    await tour.proceed(-1);
    expect(tour.step()).toBe('first');
    await tour.proceed(-1);
    expect(tour.step()).toBe('first');
    expect(tour.onRunning.value).toBe(true);
  });

  it('keeps an app open for all of its steps, and no longer', async () => {
    const steps = [step('first'), step('rooms', { app: rooms, subSteps: [step('inside')] }), step('last')];
    const { tour, isOpen } = await setUp(steps, anchor('first', 'last'));
    const states: unknown[] = [];
    await tour.start();
    for (const delta of [2, -1, 2, -2]) {
      await tour.proceed(delta);
      states.push([tour.step(), isOpen()]);
    }
    expect(states).toEqual([
      ['inside', true],
      ['rooms', true],
      ['last', false],
      ['rooms', true],
    ]);
    tour.stop();
    expect([isOpen(), tour.step(), tour.onRunning.value]).toEqual([false, undefined, false]);
  });

  it('leaves an app open that was there before', async () => {
    const { tour, isOpen, layout } = await setUp([step('rooms', { app: rooms })]);
    await layout.openApp('Center', 'rooms', appTypeOf(RoomApp, 'Rooms'));
    await tour.start();
    expect(layout.highlightElement).toBe(layout.getAppRef('rooms')?.elementRef.nativeElement);
    tour.stop();
    expect([isOpen(), layout.highlightElement]).toEqual([true, undefined]);
  });

  it('ends when somebody calls, as only then the call can be answered', async () => {
    const { tour, ring } = await setUp([step('first')], anchor('first'));
    await tour.start();
    ring('Source');
    expect(tour.onRunning.value).toBe(true);
    ring('Target');
    expect(tour.onRunning.value).toBe(false);
  });

  it('counts as seen only where it was shown', async () => {
    const { tour } = await setUp([step('rooms', { when: 'rooms', everywhere: true })]);
    await tour.start('Small');
    await tour.start();
    expect([tour.onRunning.value, tour.tourInfoEnabled.value]).toEqual([false, true]);
  });
});

it('a step that does not concern the user takes its sub-steps with it', () => {
  const situation = { chat: true, rooms: false } as Situation;
  const steps = loadTourSteps(
    [
      step('intro'),
      step('rooms', { when: 'rooms', subSteps: [step('create')] }),
      step('people', {
        app: rooms,
        subSteps: [step('noRoom', { when: 'rooms' }), step('chat', { when: 'chat' })],
      }),
    ],
    situation,
  );
  expect(steps.map(({ id, order, app }) => [id, order, app])).toEqual([
    ['intro', '1', undefined],
    ['people', '2', rooms],
    ['chat', '2.1', rooms],
  ]);
});
