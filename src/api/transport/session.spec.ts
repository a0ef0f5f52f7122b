import { describe, expect, it } from 'vitest';
import type { ConnectionSettings } from '../contract/connection';
import { readSessionOffer } from './session';
import { defaultConnectionSettings } from './settings';

const read = (reply: unknown, settings: Partial<ConnectionSettings> = {}, status = 200) =>
  readSessionOffer(
    { status, success: status === 200, reply },
    { ...defaultConnectionSettings, allowAnonymous: false, ...settings },
  );

const anna = {
  uuid: 's',
  userName: 'anna',
  serverApiVersion: '2.4',
  transports: ['websocket', 'websocketprotobuf'],
};

describe('the transports of a session', () => {
  it.each([
    [{}, ['websocket']],
    [{ protobufMinimumServerVersion: '2.4' }, ['websocketprotobuf', 'websocket']],
    [{ protobufMinimumServerVersion: '2.5' }, ['websocket']],
    [
      { protobufMinimumServerVersion: '2.4', transportMethods: ['websocketprotobuf'] as const },
      ['websocketprotobuf'],
    ],
  ])('%j: %j', (settings, transports) => {
    expect(read(anna, settings)).toMatchObject({ kind: 'session', transports });
  });

  it('may be none that both sides know', () => {
    const reply = { ...anna, transports: ['websocketprotobuf'] };
    expect(read(reply, { transportMethods: ['websocket'] })).toEqual({
      kind: 'failed',
      message:
        'Transports [websocket] not supported, server supported transports are [websocketprotobuf] ' +
        'client supported transport are [websocket]',
    });
  });
});

describe('the answer to an initialisation', () => {
  const nobody = { uuid: 's', transports: ['websocket'] };

  it.each<[string, unknown, Partial<ConnectionSettings>, object]>([
    ['asks for a login', { loginRequired: true }, {}, { kind: 'loginRequired', userName: undefined }],
    [
      'asks for a certain user',
      { loginRequired: true, userName: 'bert' },
      {},
      { kind: 'loginRequired', userName: 'bert' },
    ],
    ['is for somebody else', anna, { enforceUserName: 'bert' }, { kind: 'loginRequired', userName: 'bert' }],
    ['is for nobody', nobody, {}, { kind: 'loginRequired' }],
    ['is for nobody, which is fine', nobody, { allowAnonymous: true }, { kind: 'session' }],
    [
      'waits for a second factor',
      { ...nobody, mfaRequired: true },
      { enforceUserName: 'bert' },
      { kind: 'session' },
    ],
    [
      'comes from an old server',
      anna,
      { minServerApiVersion: '3' },
      { kind: 'serverTooOld', account: { serverApiVersion: '2.4' }, message: expect.stringContaining('2.4') },
    ],
    ['is empty', {}, { allowAnonymous: true }, { kind: 'failed', message: 'The server opened no session' }],
    ['makes no sense', { ...anna, serverApiVersion: 5 }, {}, { kind: 'failed', message: expect.any(String) }],
    ['is no object', '<html>', { allowAnonymous: true }, { kind: 'failed' }],
  ])('%s', (_, reply, settings, offer) => {
    expect(read(reply, settings)).toMatchObject(offer);
  });

  it('is a failure with the server’s own words', () => {
    const reply = { t: 'ErrorMessage', error: 'BUSY', msg: 'Try later', l: true };
    expect(read(reply, {}, 503)).toMatchObject({
      kind: 'failed',
      message: expect.stringContaining('Try later'),
    });
  });

  it('never decides what the connection itself knows', () => {
    expect(read({ ...anna, online: true, suspended: true })).toMatchObject({
      account: { uuid: 's', userName: 'anna', serverApiVersion: '2.4' },
    });
    expect(read({ ...anna, online: true })).not.toHaveProperty('account.online');
  });
});
