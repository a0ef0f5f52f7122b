import { signal } from '@angular/core';
import { afterEach, expect, it, vi } from 'vitest';
import { FloatingElements } from './floating';
import type { LayoutState } from './state/layout-state';

afterEach(() => vi.unstubAllGlobals());

it('a tap on a full-screen app hides what lies over it, until the next tap or the end of full screen', () => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  const viewPortInfo = signal({ fullScreen: false });
  const floating = new FloatingElements({ results: { viewPortInfo } } as unknown as LayoutState);
  const [picture, button] = [document.createElement('video'), document.createElement('button')];
  const visibleAfter = (tapped: Element) => {
    floating.tapped(tapped);
    return floating.visible();
  };
  expect(visibleAfter(picture)).toBe(true);
  viewPortInfo.set({ fullScreen: true });
  expect([button, picture, picture, picture].map(visibleAfter)).toEqual([true, false, true, false]);
  viewPortInfo.set({ fullScreen: false });
  expect(floating.visible()).toBe(true);
  viewPortInfo.set({ fullScreen: true });
  expect(floating.visible()).toBe(true);
});
