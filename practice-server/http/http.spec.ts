/*
 * Tests the login, the sockets and the files from outside, with fetch and a WebSocket client
 * against a running server. setUp starts that server and returns helpers that share one jar of
 * cookies, so the order of calls in a test matters: what logIn receives, init and connect send
 * along. Where a test needs something that no answer tells, it reaches into the server object
 * directly.
 */
import { once } from 'node:events';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { people } from '../company/people';
import { setPhoneState } from '../company/phone-states';
import { Server } from '../server';

/**
 * Filled by setUp and stopped after each test, so a test has to call setUp before anything else.
 */
let server: Server;
afterEach(() => server.stop());

/** A client that keeps its cookies, as a browser does. */
async function setUp() {
  // Port 0 leaves the choice of a free port to the system. The address can therefore be read only
  // once the server has started.
  server = await new Server({ port: 0 }).start();
  const base = `${server.url}v2/api/`;
  const jar = new Map<string, string>();
  const cookies = () => [...jar].map((pair) => pair.join('=')).join('; ');

  // The presence of a form makes it a POST, even an empty one, as the logouts below send. Given
  // headers come last and may replace the cookie.
  async function ask(path: string, form?: Record<string, string>, headers: Record<string, string> = {}) {
    const answer = await fetch(base + path, {
      method: form ? 'POST' : 'GET',
      body: form && new URLSearchParams(form),
      headers: { cookie: cookies(), ...headers },
    });
    // Keeps name and value and ignores the attributes, including Max-Age. A cookie that the server
    // clears stays in the jar with an empty value.
    for (const cookie of answer.headers.getSetCookie()) {
      const [name = '', value = ''] = cookie.split(';')[0]!.split('=');
      jar.set(name, value);
    }
    return answer;
  }
  // Each call names the same installation, which is what lets destroyOthers find the earlier
  // sessions.
  const init = async (query = '') => (await ask(`init?uuid=installation&${query}`)).json();
  // The further fields come last, so a test can replace the password as well as add to the form.
  const logIn = async (user: string, more = {}) =>
    (await ask('auth', { user, password: 'secret', ...more })).json();

  async function connect(
    uuid: string,
    options: { protocol?: string; origin?: string; cookie?: string } = {},
  ) {
    const socket = new WebSocket(`${base.replace('http', 'ws')}websocket/${uuid}`, options.protocol, {
      headers: { cookie: options.cookie ?? cookies() },
      origin: options.origin,
    });
    const frames: string[] = [];
    // Listens before anything is awaited, so that the first frame is not lost.
    socket.on('message', (data) => frames.push(String(data)));
    // The client emits this event when the server answers the handshake with an ordinary HTTP
    // status. Having a listener for it also keeps the refusal from becoming an error.
    const refused = once(socket, 'unexpected-response').then(([, response]) => response.statusCode as number);
    // Whichever comes first decides: a first message counts as 101, a refusal gives its own
    // status. Waiting for a message and not just for the opening shows that the server has begun
    // to speak.
    const status = await Promise.race([once(socket, 'message').then(() => 101), refused]);
    return { socket, frames, status };
  }
  return { ask, init, logIn, connect };
}

describe('login', () => {
  it('opens a session for whoever has logged in, until the logout', async () => {
    const { ask, init, logIn, connect } = await setUp();
    // An exact comparison, so it also proves that no uuid is given out before the login.
    expect(await init()).toEqual({
      serverApiVersion: '2.4.0',
      transports: ['websocketprotobuf', 'websocket'],
      clientDeprecated: false,
      features: expect.arrayContaining(['chatVotes']),
      loginRequired: true,
    });
    expect(await logIn('anna', { password: 'wrong' })).toEqual({ success: false, error: 'INVALID_LOGIN' });
    // The blank and the capital letter are intended: the account is found in spite of them.
    expect(await logIn(' Anna', { rememberme: 'true' })).toMatchObject({ success: true, remememberMe: true });

    const session = await init();
    expect(session).toMatchObject({ userName: 'anna', userDisplayName: 'Anna Berg', mfaRequired: false });
    const { socket, status } = await connect(session.uuid);
    expect(status).toBe(101);

    // The wait begins before the logout, since the socket may already be closed by the time the
    // answer is read. The code 1000 below is the one for a normal end.
    const closed = once(socket, 'close');
    expect(await (await ask('logout?removeDevice=false', {})).json()).toEqual({ success: true });
    expect((await closed)[0]).toBe(1000);
    expect(await init()).toMatchObject({ loginRequired: true });
  });

  it('asks for a second factor, and not again on a trusted device', async () => {
    const { ask, init, logIn } = await setUp();
    expect(await logIn('clara')).toMatchObject({ success: true, mfaRequired: true });
    const session = await init();
    expect(session).toMatchObject({
      mfaRequired: true,
      mfaAuthMethods: [{ type: 'SendCode' }, { type: 'Otp' }],
    });
    expect(session).not.toHaveProperty('userName');

    // Completes the second factor on the login object itself. The next init finds the same login
    // by its cookie and so sees the change.
    const login = server.clients.find(session.uuid)!.login!;
    server.logins.completeSecondFactor(login);
    server.logins.trust(login);
    expect(await init()).toMatchObject({ userName: 'clara', mfaTrustDevice: true });

    await ask('logout?removeDevice=false', {});
    // The jar still holds the device cookie and the device was not removed, so the trust outlives
    // the logout. After the logout with removeDevice the same login needs the factor again.
    expect(await logIn('clara')).toMatchObject({ mfaRequired: false });
    await ask('logout?removeDevice=true', {});
    expect(await logIn('clara')).toMatchObject({ mfaRequired: true });
  });

  it('lets administrators, and nobody else, act for others', async () => {
    const { init, logIn } = await setUp();
    // originalUser is the one who logs in, and user the one to act for. That is why the session
    // below carries the name of the latter and mentions the former as original.
    expect(await logIn('anna', { originalUser: 'jonas' })).toMatchObject({ success: false });
    expect(await logIn('anna', { originalUser: 'lena' })).toMatchObject({ success: true });
    expect(await init()).toMatchObject({ userName: 'anna', originalUserName: 'lena' });
  });

  it('takes a new password with a reset id, once and by the rules', async () => {
    const { logIn } = await setUp();
    const resetId = server.logins.startPasswordReset(server.logins.findAccount('anna')!);
    // Three characters are fewer than the required six. The refusal does not use up the reset id,
    // as the next attempt succeeds with the same one. No user is named, because the id already
    // stands for the account.
    expect(await logIn('', { resetId, password: 'new' })).toEqual({
      success: false,
      error: 'PASSWORD_RULES',
      passwordRules: { minChars: 6 },
    });
    expect(await logIn('', { resetId, password: 'new secret' })).toMatchObject({ success: true });
    expect(await logIn('', { resetId, password: 'new secret' })).toMatchObject({
      error: 'INVALID_PASSWORD_RESET',
    });
    // The helper sends the old password, which no longer counts after the reset.
    expect(await logIn('anna')).toMatchObject({ success: false });
  });
});

describe('sockets', () => {
  it('carry what colleagues see of a phone, at once when it changes', async () => {
    const { init, logIn, connect } = await setUp();
    await logIn('anna');
    const { socket, frames } = await connect((await init()).uuid);
    const jonas = people[1]!;
    const content = { t: 'PhoneStatusSubscribeQueryContent', subscribeIds: { [jonas.id]: 0 } };
    // Frames that do not begin with a digit are left out. Cutting off two characters removes one
    // digit and the colon, as in '1:{}', so this holds for prefixes of a single digit.
    const messages = () =>
      frames.filter((frame) => /^\d/.test(frame)).map((frame) => JSON.parse(frame.slice(2)));

    socket.send(`1:${JSON.stringify({ id: 1, p: '/chat/phonestatus', sub: true, l: true, c: content })}`);
    // The first answer must be there before the phone changes. Otherwise it might already show the
    // new state, and the expected step from false to true would be missing.
    await vi.waitUntil(() => messages().length === 1);
    setPhoneState(server.company, jonas, { dnd: true }, server.clock.now());
    await vi.waitUntil(() => messages().length === 2);
    const state = (dnd: boolean) => ({
      c: { phoneStatusUpdates: [{ id: jonas.id, dnd, msg: 'Bis 16 Uhr im Büro' }] },
    });
    expect(messages()).toMatchObject([state(false), state(true)]);
  });

  it('are refused to whoever the session does not belong to', async () => {
    const { init, logIn, connect } = await setUp();
    await logIn('anna');
    const { uuid } = await init();
    // The key of the login, which a client may send as the protocol of the socket in place of the
    // cookie.
    const { key } = server.clients.find(uuid)!.login!;
    // In the order of the expected statuses: two ids without a session, the second of which is not
    // even valid percent-encoding, a missing cookie, a foreign origin, the key instead of a
    // cookie, and a page on localhost. The last two are let in.
    const tries = [
      await connect('unknown'),
      await connect('%E0'),
      await connect(uuid, { cookie: '' }),
      await connect(uuid, { origin: 'https://example.com' }),
      await connect(uuid, { cookie: '', protocol: key }),
      await connect(uuid, { origin: 'http://localhost:4200' }),
    ];
    expect(tries.map(({ status }) => status)).toEqual([404, 404, 401, 403, 101, 101]);
  });

  it('end with the session that the client destroys or replaces', async () => {
    const { ask, init, logIn, connect } = await setUp();
    await logIn('anna');
    // The elements are awaited one after the other, so two sessions of one login are open side by
    // side.
    const [first, second] = [await init(), await init()];
    await ask(`destroy/${first.uuid}/`);
    await init('destroyOthers=true');
    // The cookies are still valid here, so 404 means that the session is gone and not that a login
    // is missing. The first was destroyed by its uuid, the second by the init that followed.
    expect([await connect(first.uuid), await connect(second.uuid)].map(({ status }) => status)).toEqual([
      404, 404,
    ]);
  });
});

it('keeps what people upload for those who have its link', async () => {
  const { ask, logIn } = await setUp();
  await logIn('anna');
  const { uploadId, key } = server.files.openSlot();
  // Uses fetch without the jar, so it is the key alone that opens the slot.
  const upload = async (secret: string) => {
    const body = new FormData();
    body.set('thefile', new File(['<script>'], 'Seite.html', { type: 'text/html' }));
    const url = `${server.url}v2/api/data/chatUpload?id=${uploadId}&key=${secret}`;
    return fetch(url, { method: 'POST', body });
  };
  expect((await upload('guessed')).status).toBe(404);
  const { documentId } = await (await upload(key)).json();

  const link = `${server.url}vxadata/chatUpload/Seite.html?id=${uploadId}`;
  const [shown, stolen] = [await fetch(`${link}&key=${key}`), await fetch(`${link}&key=guessed`)];
  expect([await shown.text(), stolen.status]).toEqual(['<script>', 404]);
  // In place, its script could do all that its reader may.
  expect(shown.headers.get('content-disposition')).toMatch(/^attachment/);

  // The same file under its id in the store: here the key plays no part, and the request without
  // cookies is turned away.
  const address = `data/documentImage.dat?documentId=${documentId}`;
  expect((await ask(address)).status).toBe(200);
  expect((await fetch(`${server.url}v2/api/${address}`)).status).toBe(401);
  // Depends on a call with a voice message in the history, as the sample rows have.
  const { voiceBoxMessage } = server.history.all().find((call) => call.voiceBoxMessage)!;
  const sound = await ask(`data/voiceBoxMessage.dat?voiceBoxMessageId=${voiceBoxMessage!.id}`);
  expect(sound.headers.get('content-type')).toBe('audio/wav');
  const announcement = await ask('data/soundFileDownload.wav?soundFileId=981');
  expect(announcement.headers.get('content-type')).toBe('audio/wav');
});

it('answers pages of this machine only', async () => {
  const { ask } = await setUp();
  // The third origin merely begins like localhost but is another host, so comparing the start of
  // the name would not be enough. Its refusal also comes without the header that would let a page
  // read the answer.
  const answers = [
    await ask('init', undefined, { origin: 'http://localhost:4200' }),
    await ask('init', undefined, { origin: 'app://pages' }),
    await ask('init', undefined, { origin: 'https://localhost.example.com' }),
  ];
  expect(answers.map(({ status, headers }) => [status, headers.get('access-control-allow-origin')])).toEqual([
    [200, 'http://localhost:4200'],
    [200, 'app://pages'],
    [403, null],
  ]);
});
