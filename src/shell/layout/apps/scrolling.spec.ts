import { describe, expect, it } from 'vitest';
import type { AppHooks } from '#ui/frame/contract/layout';
import { AppScrolling, END } from './scrolling';

/** An element with sizes, which the test's page doesn't have. */
function scrolled({ height = 500, content = 1000, top = 0 } = {}, component: AppHooks = {}) {
  const element = document.createElement('div');
  const sizes = { clientHeight: height, scrollHeight: content, clientWidth: 100, scrollWidth: 100 };
  for (const [name, value] of Object.entries(sizes)) Object.defineProperty(element, name, { value });
  element.scrollTop = top;
  element.scrollTo = (options) => {
    element.scrollTop = (options as ScrollToOptions).top ?? element.scrollTop;
  };
  const app = { element, component, shown: true };
  return { app, element, scrolling: new AppScrolling(app) };
}

describe('a scroll position', () => {
  it.each([
    [470, 470],
    [480, END],
    [500, END],
  ])('of %i pixels reads %d', (top, expected) => {
    const { scrolling } = scrolled({ top });
    expect(scrolling.position()).toEqual({ top: expected, left: 0 });
    expect(scrolling.scrolledDown).toBe(expected === END);
  });

  it('at the end stays there when it is set again', () => {
    const { element, scrolling } = scrolled();
    scrolling.setPosition({ top: END });
    expect(element.scrollTop).toBe(500);
    scrolling.setPosition({ top: 120 });
    expect(scrolling.position()?.top).toBe(120);
  });

  it('waits for an app that is hidden or not ready', () => {
    let ready = false;
    const { app, element, scrolling } = scrolled(
      {},
      {
        pixelToCustomScrollPos: ({ top }) => (ready ? `entry ${top}` : undefined),
        customScrollPosToPixel: (custom) => (ready ? { top: Number(`${custom}`.slice(6)) } : undefined),
      },
    );
    app.shown = false;
    scrolling.setPosition({ custom: 'entry 70' });
    app.shown = true;
    scrolling.applyPending();
    expect([element.scrollTop, scrolling.position(), scrolling.pending()]).toEqual([
      0,
      { custom: 'entry 70' },
      true,
    ]);

    ready = true;
    scrolling.applyPending();
    expect([element.scrollTop, scrolling.position(), scrolling.pending()]).toEqual([
      70,
      { custom: 'entry 70' },
      false,
    ]);
  });
});

it('tells which elements are seen, from top to bottom', () => {
  const { element, scrolling } = scrolled({ height: 500, content: 3000, top: 1000 });
  // 1500 is the end of what is seen.
  const items = {
    tall: [0, 1050],
    above: [900, 990],
    half: [950, 1050],
    seen: [1200, 1300],
    last: [1460, 1560],
    below: [1501, 1600],
  };
  const elementOf = (name: keyof typeof items) => {
    const [start = 0, end = 0] = items[name];
    const item = document.createElement('div');
    item.getBoundingClientRect = () => ({ top: start - element.scrollTop, height: end - start }) as DOMRect;
    return item;
  };
  const names = ['last', 'below', 'seen', 'half', 'above', 'tall'] as const;
  expect(scrolling.visible(names, elementOf)).toEqual(['tall', 'half', 'seen', 'last']);
  expect(scrolling.visible(names, elementOf, { minPercent: 50 })).toEqual(['tall', 'half', 'seen']);
  expect(scrolling.visible(names, elementOf, { insetTop: 100, insetBottom: 250 })).toEqual(['seen']);
});
