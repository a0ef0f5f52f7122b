import { expect, it, vi } from 'vitest';
import type { Clock } from '#foundation/clock';
import { RemoteControlServiceImpl } from './remote-control';

const clock: Clock = {
  now: () => 0,
  after(_msecs, run) {
    run();
    return () => {};
  },
};

function setUp(platform: NodeJS.Platform = 'linux') {
  const automation = {
    getMousePos: () => ({ x: 10, y: 20 }),
    getScreenSize: () => ({ width: 1920, height: 1080 }),
    moveMouse: vi.fn(),
    mouseClick: vi.fn(),
    mouseToggle: vi.fn(),
    keyToggle: vi.fn(),
    keyTap: vi.fn(),
    getActiveWindow: () => 1,
    getWindowTitle: () => 'Notes',
  };
  const control = new RemoteControlServiceImpl({ status: 'Supported', automation }, clock, platform);
  return { automation, control };
}

it('does nothing that the user has not allowed in that window', async () => {
  const { automation, control } = setUp();
  control.grant(1);
  await expect(control.forWindow(2).click()).rejects.toThrow('not allowed');
  await control.forWindow(1).clickAt(0.5, 0.5, true);
  expect(automation.moveMouse).toHaveBeenCalledWith(960, 540);
  expect(automation.mouseClick).toHaveBeenCalledExactlyOnceWith('right');
  control.revoke(1);
  await expect(control.forWindow(1).movePixels(1, 1)).rejects.toThrow('not allowed');
});

it('lets go of the mouse when the permission ends', async () => {
  const { automation, control } = setUp();
  control.grant(1);
  await control.forWindow(1).mouseDown();
  control.revoke(1);
  expect(automation.mouseToggle.mock.calls).toEqual([
    ['down', 'left'],
    ['up', 'left'],
  ]);
});

it.each([
  ['linux', ['right_control']],
  ['darwin', ['meta']],
  ['win32', ['right_control', 'right_control']],
] as const)('copies on %s by the keys that programs know there', async (platform, keys) => {
  const { automation, control } = setUp(platform);
  expect(await control.forWindow(1).copyText()).toBe(true);
  expect(automation.keyTap.mock.calls).toEqual(keys.map((key) => ['c', key]));
});
