import { Component, DestroyRef, inject, signal, ViewContainerRef, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { afterEach, expect, it, vi } from 'vitest';
import { AppRef } from '#ui/frame/contract/layout';
import { appTypeOf, openTestWindow } from '../testing';

@Component({ selector: 'inner-app', template: '<p role="note">{{ app.appSettings().text }}</p>' })
class InnerApp {
  readonly app: AppRef<{ text: string }> = inject(AppRef);
}
const inner = appTypeOf<{ text: string }, InnerApp>(InnerApp);

const neighbourEnded = vi.fn();
@Component({ selector: 'inline-neighbour', template: '' })
class Neighbour {
  constructor() {
    inject(DestroyRef).onDestroy(neighbourEnded);
  }
}

@Component({
  imports: [Neighbour],
  template: `
    @if (shown()) { <section aria-label="Place"><ng-container #place /></section> }
    <inline-neighbour />
  `,
})
class OuterApp {
  readonly shown = signal(true);
  readonly place = viewChild('place', { read: ViewContainerRef });
}

afterEach(() => TestBed.resetTestingModule());

async function setUp() {
  const { layout, open, registry, settle } = await openTestWindow();
  registry.addAppType(inner);
  const outer = await open(OuterApp);
  const { place, shown } = outer.instance as OuterApp;
  const host = { component: place()!, ownerAppId: outer.appId, settings: { text: 'Inside' } };
  return { host, layout, outer, settle, shown };
}

it('an app inside another one belongs to it, and ends with its place', async () => {
  const { host, layout, outer, settle, shown } = await setUp();
  const app = (await layout.createInlineApp(inner, 'inline', host))!;
  expect(screen.getByRole('region').textContent).toBe('Inside');
  expect([app.inlineApp, app.ownerAppId, layout.getAppRef('inline')]).toEqual([true, outer.appId, app]);
  // What it opens closes with the app that has a place of its own.
  const popup = await app.openAssociatePopup(undefined, 'popup', inner, { text: '' });
  expect(popup?.associateOf).toBe(outer.appId);

  const closed = vi.fn();
  app.onClose(closed);
  shown.set(false);
  await settle();
  expect(closed).toHaveBeenCalledOnce();
  expect(layout.getAppRef('inline')).toBeUndefined();
});

it('the app around it ends whole', async () => {
  const { host, layout, outer } = await setUp();
  await layout.createInlineApp(inner, 'inline', host);
  outer.close();
  expect(layout.getAppRef('inline')).toBeUndefined();
  expect(neighbourEnded).toHaveBeenCalledOnce();
});

it.each([
  ['InnerApp', 'Yesterday'],
  ['OtherApp', 'Inside'],
])('settings that the last session saved for %s show %s', async (type, text) => {
  const { host, layout } = await setUp();
  await layout.loadState({ inlineSettings: { inline: { type, settings: { text: 'Yesterday' } } } });
  await layout.createInlineApp(inner, 'inline', host);
  expect(screen.getByRole('note').textContent).toBe(text);
});
