import { expect, it, test, vi } from 'vitest';
import { PushRegistrationQueryContent } from '#api/messages/call-signals';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { createIpcClient, createIpcServer } from '#foundation/contract/messaging';
import { nativeCallControllerDescription } from '../services/native-call-controller';
import { type CallBridge, callBridgeDescription } from './call-bridge';
import { type PushBridge, pushBridgeDescription } from './push-bridge';
import { createShellLine } from './shell-line';

/** A page and a shell that exchange nothing but texts. */
function connect() {
  const ends = { toShell: (_: string) => {}, toPage: (_: string) => {} };
  const page = createShellLine(
    (text) => ends.toShell(text),
    (callback) => (ends.toPage = callback),
  );
  const shell = createShellLine(
    (text) => ends.toPage(text),
    (callback) => (ends.toShell = callback),
  );
  return { page, shell };
}

it('messages of the server keep their class on the way to the shell', async () => {
  const { page, shell } = connect();
  const register = vi.fn(async () => {});
  createIpcServer(shell, { register } as Partial<PushBridge> as PushBridge, {
    ...pushBridgeDescription,
    members: { register: pushBridgeDescription.members.register } as never,
  });
  const content = PushRegistrationQueryContent.of({ pushService: 'x', deviceIds: [3] });
  await createIpcClient('Host', page, pushBridgeDescription).register(content);
  expect(register).toHaveBeenCalledWith(content);
});

test.each([
  [{ callId: '1', digits: '12#' }, true],
  [{ callId: '1', digits: '1;x' }, false],
  [{ callId: 1, digits: '12' }, false],
  [null, false],
])('of what the shell says, %j gets through: %s', async (event, passes) => {
  const { page, shell } = connect();
  const dtmfEntered = new EventDispatcher<never>({ bufferEvents: true });
  const members = { dtmfEntered: callBridgeDescription.members.dtmfEntered } as never;
  createIpcServer(shell, { dtmfEntered } as Partial<CallBridge> as CallBridge, {
    ...callBridgeDescription,
    members,
  });
  const heard = vi.fn();
  createIpcClient('Host', page, { ...callBridgeDescription, members }).dtmfEntered.on(heard);
  dtmfEntered.trigger(event as never);
  await new Promise((resolve) => setTimeout(resolve, 5));
  expect(heard).toHaveBeenCalledTimes(passes ? 1 : 0);
});

it('members that answer at once go by what the shell has told of the call', async () => {
  const { page, shell } = connect();
  const { calls, tellIpc } = nativeCallControllerDescription.members;
  const tell = vi.fn();
  const running = { webrtcCallId: 1, canMuteRemote: true, canUnmuteRemote: false };
  createIpcServer(shell, { calls: new DataEventDispatcher([running]), tellIpc: tell } as never, {
    ...nativeCallControllerDescription,
    members: { calls, tellIpc } as never,
  });
  const controller = createIpcClient('Host', page, nativeCallControllerDescription);
  await controller.calls.awaitDefined();
  const answers = [
    controller.setRemoteMute(1, true),
    controller.setRemoteMute(1, false),
    controller.setRemoteMute(2, true),
  ];
  expect(answers).toEqual([true, false, false]);
  await vi.waitFor(() => expect(tell).toHaveBeenCalledExactlyOnceWith('setRemoteMute', [1, true]));
});
