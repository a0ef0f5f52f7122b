import { expect, it } from 'vitest';
import type { LoggedInUser } from '#api/contract/connection';
import { DataEventDispatcher } from '#foundation/contract/events';
import { UiModeService } from './ui-mode';

it('follows what the server says of the user, unless another page shows ours', () => {
  const user = new DataEventDispatcher<LoggedInUser | undefined>();
  const [alone, embedded] = [new UiModeService({ user }, false), new UiModeService({ user }, true)];
  const modes = [-1, 10, 30, undefined, 20, 0].map((userUiMode) => {
    user.trigger({ userUiMode });
    return alone.onUiMode.value;
  });
  expect(modes).toEqual([
    undefined,
    'ToggleSimple',
    'ToggleSimple',
    'ToggleSimple',
    'LockedSimple',
    'Default',
  ]);
  user.trigger({ userUiMode: 20 });
  expect(embedded.onUiMode.value).toBe('Default');
});
