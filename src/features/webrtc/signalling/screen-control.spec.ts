import { describe, expect, it, vi } from 'vitest';
import type { DataChannelMessage } from '#api/channel/messages';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { RemoteControlStatus } from '#host/contract/remote-control';
import { BorrowedPointer } from './borrowed-pointer';
import { ScreenControl } from './screen-control';

const move = (controller: number): DataChannelMessage => ({
  type: 'MoveMouseTo',
  controller,
  x: 0.5,
  y: 0.25,
});

function setUp(status: RemoteControlStatus = 'Supported') {
  const done = async () => {};
  const pointer = {
    remoteControlSupported: new DataEventDispatcher(status),
    grant: done,
    revoke: vi.fn(done),
    mouseDown: done,
    mouseUp: done,
    moveToRelative: vi.fn(async (_x: number, _y: number) => {}),
  };
  return { control: new ScreenControl(pointer), pointer };
}

it.each([
  ['the one who may', 1, move(0), 1, 1],
  ['somebody else in the same call', 1, move(7), 1, 0],
  ['the same number in another call', 2, move(0), 1, 0],
  ['the user', 1, move(0), 0, 0],
] as const)('the pointer follows %s', async (_, webrtcCallId, message, sender, moves) => {
  const { control, pointer } = setUp();
  await control.allow({ webrtcCallId: 1, participant: 1 });
  control.take(webrtcCallId, message, sender);
  expect(pointer.moveToRelative).toHaveBeenCalledTimes(moves);
});

it.each<[string, (control: ScreenControl) => void]>([
  ['the call is over', (control) => control.withdraw(1)],
  ['the user takes it back', (control) => control.withdraw(1, 1)],
  [
    'the other lets go',
    (control) => control.take(1, { type: 'RevokeControl', controller: 0, controllee: 1 }, 1),
  ],
])("the pointer is the user's own again when %s", async (_, end) => {
  const { control, pointer } = setUp();
  await control.allow({ webrtcCallId: 1, participant: 1 });
  end(control);
  control.take(1, move(0), 1);
  expect(pointer.moveToRelative).not.toHaveBeenCalled();
  expect(pointer.revoke).toHaveBeenCalledOnce();
  expect(control.grant.value).toBeUndefined();
});

it('nobody gets a pointer that this computer cannot lend', async () => {
  expect(await setUp('NotSupported').control.allow({ webrtcCallId: 1, participant: 1 })).toBe(false);
});

describe("somebody else's pointer", () => {
  const granted: DataChannelMessage = { type: 'GrantControl', controller: 1, controllee: 0 };
  const owner = { webrtcCallId: 1, participant: 1 };

  it.each<[string, (pointer: BorrowedPointer) => void, unknown]>([
    ["is the user's after the consent", (pointer) => pointer.take(1, granted, 1), owner],
    ['is not, when another one consents', (pointer) => pointer.take(1, granted, 7), undefined],
    [
      'is not, once its owner has taken it back',
      (pointer) => {
        pointer.take(1, granted, 1);
        pointer.take(1, { type: 'RevokeControl', controller: 1, controllee: 0 }, 1);
      },
      undefined,
    ],
    [
      'is not, when the consent comes after the user has let go',
      (pointer) => {
        pointer.giveBack(1, 1);
        pointer.take(1, granted, 1);
      },
      undefined,
    ],
  ])('%s', (_, happen, expected) => {
    const pointer = new BorrowedPointer();
    pointer.ask(owner);
    happen(pointer);
    expect(pointer.owner.value).toEqual(expected);
  });

  it('stays where it is without having been asked for', () => {
    const pointer = new BorrowedPointer();
    pointer.take(1, granted, 1);
    expect(pointer.owner.value).toBeUndefined();
  });
});
