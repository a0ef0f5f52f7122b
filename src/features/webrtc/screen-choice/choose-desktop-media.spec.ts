import { signal } from '@angular/core';
import { expect, it, vi } from 'vitest';
import { chooseDesktopMedia, type ScreenChoice } from './choose-desktop-media';

const sources = [{ id: 'screen:1', display_id: '1', name: 'Entire Screen', thumbnailUrl: '' }];

async function ask(chosenId: string | undefined, offered = sources) {
  const chosen = vi.fn(async (_id: string) => {});
  const openPopup = vi.fn(async () => ({
    appSettings: signal<ScreenChoice>({ sources: offered, chosenId }),
    onClose: (closed: () => void) => closed(),
  }));
  const capturer = { getSources: async () => offered, chooseSource: chosen };
  const outcome = chooseDesktopMedia({
    capturer,
    layout: { openPopup } as never,
    showWindow: async () => {},
  }).then(
    () => 'chosen',
    ({ name }) => name,
  );
  return { outcome: await outcome, ids: chosen.mock.calls.flat(), asked: openPopup.mock.calls.length };
}

it.each([
  ['what the user has chosen', 'screen:1', sources, { outcome: 'chosen', ids: ['screen:1'], asked: 1 }],
  ['nothing when the user gives up', undefined, sources, { outcome: 'AbortError', ids: [], asked: 1 }],
  ['what the system asks for itself', undefined, [], { outcome: 'chosen', ids: [], asked: 0 }],
])('a call shows %s', async (_, chosenId, offered, expected) => {
  expect(await ask(chosenId, offered)).toEqual(expected);
});
