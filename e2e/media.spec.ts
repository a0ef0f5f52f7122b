/*
 * Tests the media of calls in a real browser with its fake devices: capturing, muting, sharing the
 * screen, playing sounds and replacing the background. A script is bundled once, put into an
 * otherwise empty page and offers the real parts there as the global page. Inside the evaluated
 * functions that name means this object, while window outside is Playwright's page. Only plain
 * data comes back, so the functions collect labels, kinds of tracks and sent states, and the
 * comparison happens out here.
 */
import { build } from 'esbuild';
import { beforeAll, describe, expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { emptyPage, TestApp } from './support/app';
import type { MediaPage } from './support/media-page';

/** Lives in the browser, and is used in the functions that run there. */
declare const page: MediaPage;

const app = new TestApp();
let script = '';

beforeAll(async () => {
  // As iife the bundle is a plain script that can be evaluated without a module loader, and with
  // write off it stays in memory.
  const options = { bundle: true, format: 'iife', target: 'es2024', write: false } as const;
  const { outputFiles } = await build({ ...options, entryPoints: ['e2e/support/media-page.ts'] });
  script = outputFiles[0]?.text ?? '';
});

/**
 * Opens an address and starts the bundled script in it. Each call gives a new page, so devices and
 * calls of one test do not reach the next.
 */
async function openPage(address = emptyPage) {
  app.expectErrors(/favicon/);
  const window = await app.open({}, address);
  // Relative addresses are resolved from the root from here on, and this has to happen before the
  // script runs.
  await window.evaluate(() => {
    document.head.append(Object.assign(document.createElement('base'), { href: '/' }));
  });
  await window.evaluate(script);
  return window;
}

describe('the own media of a call', () => {
  it('stay muted through a new microphone, the camera and another connection', async () => {
    const window = await openPage();
    const { sent, names, again } = await window.evaluate(async () => {
      const call = page.connect(1, 'Audio');
      // The media are there only after opened has resolved. Before that, streams may still be
      // missing, hence the optional access.
      await call.opened;
      const names = [call.streams?.audio.track?.label];
      // Muted before anything is changed, so that each later step has a chance to lose the muting.
      page.userMedia.setLocalMute(1, true);
      // Browsers hide the labels of devices until access has been granted, so this waits until the
      // second microphone has one.
      const { audioInputs } = await page.mediaDevices.devices.awaitChecked(
        ({ audioInputs }) => !!audioInputs[1]?.label,
      );
      const processing = { autoGainControl: true, echoCancellation: true, noiseSuppression: false };
      await page.userMedia.setAudioInput(audioInputs[1], processing);
      names.push(call.streams?.audio.track?.label);
      await page.userMedia.changeUserMedia('', 1, 'Video');
      // A second connection for the same call, which must begin muted without being told so again.
      const next = page.connect(1, 'Audio');
      await next.opened;
      page.userMedia.setLocalMute(1, false);
      return { sent: call.sent, names, again: next.sent };
    });
    // One entry for each step: opened, muted, new microphone, camera added, unmuted. The third and
    // fourth would lack 'muted' if new tracks started out loud.
    expect(sent).toEqual(['Audio', 'Audio muted', 'Audio muted', 'Video muted', 'Video']);
    // The second connection is muted from its first entry and follows when the muting ends.
    expect(again).toEqual(['Audio muted', 'Audio']);
    expect(names).toEqual(['Fake Default Audio Input', 'Fake Audio Input 1']);
  });

  it('are closed with the last connection of the call, and with what only a failed one wanted', async () => {
    const window = await openPage();
    const live = await window.evaluate(async () => {
      // Both connections belong to call 1. The second wants the camera too and is closed before
      // the first.
      const old = page.connect(1, 'Audio');
      await old.opened;
      const next = page.connect(1, 'Video');
      await next.opened;
      // Read at three moments: with both connections, after the one with the camera has gone, and
      // after the last.
      const both = page.live();
      next.close();
      // Whoever waits for the microphone comes after the way back.
      await page.userMedia.changeUserMedia('', 1, 'Audio');
      const back = page.live();
      // The state shown to the user has to fall back to 'Audio' as well, not just the open tracks.
      const told = page.callMedia.allCallMedia.value?.callMedia.get(1)?.local?.state.type;
      old.close();
      return { both, back, told, end: page.live() };
    });
    expect(live).toEqual({ both: ['audio', 'video'], back: ['audio'], told: 'Audio', end: [] });
  });

  it('are never open when the call ends before the user has answered the question', async () => {
    const window = await openPage();
    const result = await window.evaluate(async () => {
      // Holds back the answer to the browser's question, so that the calls can end while it is
      // still open.
      const answer = Promise.withResolvers<void>();
      page.question = answer.promise;
      const calls = [page.connect(1, 'Video'), page.connect(2, 'Screen')];
      // Both questions have to be asked before the calls are closed, otherwise there would be
      // nothing left to cancel.
      while (page.asked.length < 2) await new Promise(requestAnimationFrame);
      for (const call of calls) call.close();
      answer.resolve();
      // A third call after the late answer shows that the cancelled requests do not block later
      // ones.
      const next = page.connect(3, 'Audio');
      await next.opened;
      // Waits until four captures are recorded and not just until the third call has opened, so
      // that what the ended calls had asked for is counted too.
      while (page.captured.length < 4) await new Promise(requestAnimationFrame);
      const live = page.live();
      next.close();
      return { live, end: page.live(), sent: calls.flatMap(({ sent }) => sent) };
    });
    // Nothing was sent for the two ended calls, and the one open track belongs to the third.
    expect(result).toEqual({ live: ['audio'], end: [], sent: [] });
  });

  it('move to the call that asked last, without opening the microphone anew', async () => {
    const window = await openPage();
    const result = await window.evaluate(async () => {
      const first = page.connect(1, 'Audio');
      await first.opened;
      const second = page.connect(2, 'Audio');
      await second.opened;
      // The first call has already lost the media by now, so closing it must not stop what the
      // second is using.
      first.close();
      const { currentUserMediaConsumerId: current, callMedia } = page.callMedia.allCallMedia.value!;
      // Only calls with local media are kept. Two ids here would mean that both calls claim the
      // microphone.
      const own = [...callMedia].filter(([, { local }]) => local).map(([id]) => id);
      // The same track id proves that the track was handed over. A microphone opened anew would
      // have another.
      const same = first.streams?.audio.trackId === second.streams?.audio.trackId;
      return { first: first.sent, second: second.sent, same, current, own, live: page.live() };
    });
    expect(result).toEqual({
      first: ['Audio', 'taken'],
      second: ['Audio'],
      same: true,
      current: 2,
      own: [2],
      live: ['audio'],
    });
  });

  it('come from the chosen devices, and from others only when these are gone', async () => {
    const window = await openPage();
    const opened = await window.evaluate(async () => {
      const call = page.connect(1, 'Video');
      await call.opened;
      const { audioInputs, videoInputs } = await page.mediaDevices.devices.awaitChecked(
        ({ audioInputs }) => !!audioInputs[1]?.label,
      );
      const processing = { autoGainControl: true, echoCancellation: true, noiseSuppression: true };
      const names: (string | undefined)[][] = [];
      // Leaving out a device, or passing undefined, chooses the last one listed. So each call
      // below makes at most one device unknown and resets the other.
      const choose = async (microphone = audioInputs.at(-1)!, camera = videoInputs.at(-1)!) => {
        await page.userMedia.setAudioInput(microphone, processing);
        await page.userMedia.setVideoInput(camera);
        names.push([call.streams?.audio.track?.label, call.streams?.video?.track?.label]);
      };
      await choose();
      // A device id that no device has, as after pulling the plug. The camera then falls back to
      // another one while the microphone stays as chosen.
      await choose(undefined, { ...videoInputs[0]!, deviceId: 'unplugged' });
      // Now the microphone is the missing one and falls back to the default, while the camera
      // returns to the last in the list.
      await choose({ ...audioInputs[0]!, deviceId: 'unplugged' });
      return names;
    });
    expect(opened).toEqual([
      ['Fake Audio Input 2', 'fake_device_1'],
      ['Fake Audio Input 2', 'fake_device_0'],
      ['Fake Default Audio Input', 'fake_device_1'],
    ]);
  });

  it('go on without a microphone that is blocked, which the user is told, until one works again', async () => {
    const window = await openPage();
    const result = await window.evaluate(async () => {
      const call = page.connect(1, 'Audio');
      await call.opened;
      const tracks = [call.streams?.audio.trackId];
      const { mediaDevices } = navigator;
      // The original is kept to let the microphone work again later in the test.
      const open = mediaDevices.getUserMedia;
      // Read before enumerateDevices is replaced, so that the full list can be given back in the
      // second round below.
      const all = await mediaDevices.enumerateDevices();
      mediaDevices.getUserMedia = async () => {
        throw new DOMException('', 'NotAllowedError');
      };
      const { track } = call.streams!.audio;
      // Calling stop does not fire 'ended' by itself, so the event is sent by hand to look like a
      // device that went away.
      track!.stop();
      track!.dispatchEvent(new Event('ended'));
      // The error appears only after the attempt to reopen has failed, and from then on there must
      // be no track.
      while (!page.errors.length) await new Promise(requestAnimationFrame);
      tracks.push(call.streams?.audio.trackId);

      mediaDevices.getUserMedia = open;
      // First the list is empty, then all devices are back. With none there must still be no
      // track, although getUserMedia works again.
      for (const found of [[], all]) {
        mediaDevices.enumerateDevices = async () => found;
        await page.mediaDevices.reenumerateAfterOpen();
        // Whatever this has set off comes first.
        await page.userMedia.changeUserMedia('', 1, 'Audio');
        tracks.push(call.streams?.audio.trackId);
      }
      // Only whether there was a track is compared, as ids differ from run to run: at the start,
      // after the block, with no devices and with all of them.
      return { tracks: tracks.map((id) => !!id), errors: page.errors, live: page.live() };
    });
    expect(result).toEqual({
      tracks: [true, false, false, true],
      errors: ['error.media.accessMic.notAllowed: '],
      live: ['audio'],
    });
  });

  it('are tried once before the first call, so that the browser has asked by then', async () => {
    const window = await openPage();
    const names = await window.evaluate(async () => {
      const opened: number[] = [];
      // The second round must not capture again: one entry after the first call and still one
      // after the second gives [1, 1].
      for (let i = 0; i < 2; i++) {
        await page.userMedia.ensureMediaAccess();
        opened.push(page.captured.length);
      }
      const { audioInputs } = page.mediaDevices.devices.value!;
      // Nothing stays open, yet every microphone has a label, which shows that access was granted.
      return { opened, live: page.live(), named: audioInputs.every(({ label }) => label) };
    });
    expect(names).toEqual({ opened: [1, 1], live: [], named: true });
  });

  it('lose the screen when the user ends the sharing outside of the page', async () => {
    // The parameter in the address turns on the sound of the shared screen, which gives a second
    // audio track below.
    const window = await openPage(`${emptyPage}?shareScreenWithAudio=true`);
    const result = await window.evaluate(async () => {
      const call = page.connect(1, 'ScreenVideo');
      await call.opened;
      const { screenShareAudio, screen } = call.streams!;
      // Read before the sharing ends: microphone and screen sound, camera and screen picture.
      const live = page.live();
      screen?.track?.stop();
      // As with the microphone above, the event has to be sent by hand after stop.
      screen?.track?.dispatchEvent(new Event('ended'));
      await page.userMedia.changeUserMedia('', 1, 'Video');
      return { screenShareAudio, live, sent: call.sent, after: page.live() };
    });
    // The sound of the screen goes together with its picture. Microphone and camera stay, and the
    // far end is told just once.
    expect(result).toEqual({
      screenShareAudio: true,
      live: ['audio', 'audio', 'video', 'video'],
      sent: ['ScreenVideo', 'Video'],
      after: ['audio', 'video'],
    });
  });
});

it('lets the user hear the far end of the call that has the media, and how a call rings and ends', async () => {
  const window = await openPage();
  const heard = await window.evaluate(async () => {
    const call = page.connect(1, 'Audio');
    await call.opened;
    const silent = { hold: false, mute: false, ringing: false };
    const { stream } = call.streams!.audio;
    // The call's own microphone stream, marked as not local, serves as the sound of the far end,
    // so no second party is needed.
    const audioTrack = { ...call.streams!.audio, local: false, stream };
    const media = {
      conference: false,
      audioTrack,
      streams: [],
      streamDescriptorPerMid: new Map(),
      remoteParticipants: new Map(),
    };
    const steps: string[] = [];
    // Notes what can be heard after each change has finished. The list at the end therefore has
    // one entry for each step, in the same order.
    const step = async (change: Promise<void>) => {
      await change;
      steps.push(page.heard());
    };
    const { callMedia } = page;
    await step(callMedia.remoteMediaChanged(1, '', { ...silent, ringing: true }));
    // Call 2 gets its far end while call 1 has the own media, so the ringing of call 1 goes on.
    await step(callMedia.remoteMediaChanged(2, '', { ...silent, type: 'Audio' }, media));
    await step(callMedia.remoteMediaChanged(1, '', { ...silent, type: 'Audio' }, media));
    // The reason decides what is heard: silence on hold, the busy tone for 'Busy' and the closing
    // sound for 'RemoteHangup'.
    await step(callMedia.remoteMediaStopped(1, '', 'Hold'));
    await step(callMedia.remoteMediaStopped(1, '', 'Busy'));
    await step(callMedia.remoteMediaChanged(1, '', { ...silent, type: 'Audio' }, media));
    await step(callMedia.remoteMediaStopped(1, '', 'RemoteHangup'));
    // Its far end was there before the own media were.
    await page.connect(2, 'Audio').opened;
    // Call 2 now has the own media, and the far end it was given earlier becomes audible without
    // being announced again.
    steps.push(page.heard());
    await step(callMedia.removeCalls(2));
    return steps;
  });
  expect(heard).toEqual([
    'freizeichen.wav again and again',
    'freizeichen.wav again and again',
    'far end',
    'nothing',
    'besetzt.wav',
    'far end',
    'callended.wav',
    'far end',
    'nothing',
  ]);
});

it('plays on the chosen speaker, and says which one cannot be used', async () => {
  const window = await openPage();
  const result = await window.evaluate(async () => {
    await page.connect(1, 'Audio').opened;
    const element = document.querySelector<HTMLAudioElement>('#remoteAudio')!;
    const { audioOutputs } = await page.mediaDevices.devices.awaitChecked(
      ({ audioOutputs }) => !!audioOutputs[1]?.label,
    );
    const speaker = audioOutputs[1]!;
    const chosen = async (audioOutputDevice: typeof speaker, audioOutputVolumePercent: number) => {
      // The settings are changed first, since the closing sound played next is what makes them
      // audible.
      page.settings.trigger({ audioOutputDevice, audioOutputVolumePercent });
      await page.callMedia.remoteMediaStopped(1, '', 'RemoteHangup');
      // Waits for the end of the sound, when speaker and volume have surely been applied. The
      // listener removes itself, so the second round does not answer to the first.
      await new Promise((resolve) => element.addEventListener('ended', resolve, { once: true }));
      return { speaker: element.sinkId === speaker.deviceId, volume: element.volume };
    };
    // An audio element takes a volume from 0 to 1 and throws beyond that, so 150 percent has to
    // arrive as 1.
    const first = await chosen(speaker, 150);
    // The speaker cannot be found, so the one used before stays, while the new volume of 40
    // percent still applies as 0.4. The error names the missing device by its label.
    const second = await chosen({ ...speaker, deviceId: 'unplugged', label: 'Old headset' }, 40);
    return { first, second, errors: page.errors };
  });
  expect(result).toEqual({
    first: { speaker: true, volume: 1 },
    second: { speaker: true, volume: 0.4 },
    errors: ['error.media.outputDevice: Old headset'],
  });
});

it('replaces the room behind a person, with and without a graphics card', async () => {
  const window = await openPage();
  const colours = await window.evaluate(async () => {
    const found = [];
    // Both ways of drawing have to give the same picture, so the same points are measured for
    // each.
    for (const pipeline of ['webgl', 'cpu'] as const) {
      const shelf = { type: 'virtualBG', value: 2 } as const;
      const { stream, stop } = await page.filterStream(page.portrait(), shelf, pipeline);
      // Muted, because browsers may refuse to play a video with sound that no user has started.
      const video = Object.assign(document.createElement('video'), { srcObject: stream, muted: true });
      await video.play();
      const context = new OffscreenCanvas(640, 360).getContext('2d')!;
      context.drawImage(video, 0, 0);
      // One pixel without its alpha value. The point near the corner lies in the room, the one
      // below the middle on the person.
      const at = (x: number, y: number) => [...context.getImageData(x, y, 1, 1).data.slice(0, 3)];
      found.push({ room: at(10, 10), person: at(320, 300) });
      // Ends this filter before the next one starts.
      stop();
    }
    return found;
  });
  // Video and scaling change colours slightly, so they are compared in steps of 16: 0x33, 0x47 and
  // 0x4f are 51, 71 and 79 and become 3, 4 and 5.
  const near = (colour: number[]) => colour.map((part) => Math.round(part / 16));
  for (const { room, person } of colours) {
    expect(near(room)).toEqual(near([0x33, 0x47, 0x4f]));
    expect(near(person)).toEqual(near([0x33, 0x33, 0x44]));
  }
  // The loop above would pass without checking anything if the list were empty.
  expect(colours).toHaveLength(2);
});

describe('the device test', () => {
  it('shows how loud the microphone is and what the camera sees, and closes both', async () => {
    const window = await openPage('?devpage=media');
    await window.getByRole('button', { name: 'Ton testen' }).click();
    // The fake microphone beeps only now and then.
    await window.getByRole('meter', { name: 'Lautstärke des Mikrofons' }).waitFor();
    // Waits for a value above 1 inside the page, since a single reading could fall between two
    // beeps.
    await window.waitForFunction(() => Number(document.querySelector('[role=meter]')?.ariaValueNow) > 1);
    await window.getByRole('button', { name: 'Kamera testen' }).click();
    await window.getByLabel('Bild der Kamera').waitFor();
    // The width is 0, and so counts as false, until the video knows the size of its picture.
    await window.waitForFunction(() => document.querySelector('video')?.videoWidth);
    await expectAccessible(window);

    expect(await window.evaluate(() => page.live())).toEqual(['audio', 'video']);
    const end = window.getByRole('button', { name: 'Test beenden' });
    // Both tests have a button of this name, so they are told apart by their place.
    await end.last().click();
    await end.first().click();
    // The tracks may stop a little after the click, so this waits until none is live.
    await window.waitForFunction(() => !page.live().length);
  });

  it('names the device that does not work', async () => {
    const window = await openPage('?devpage=media');
    // Another device than the first, so that the name in the message has to come from the choice.
    await window.getByRole('combobox', { name: 'Mikrofon' }).selectOption({ index: 1 });
    // Replaced before the test is started, so that its attempt to open the microphone fails as if
    // the device were in use.
    await window.evaluate(() => {
      navigator.mediaDevices.getUserMedia = async () => {
        throw new DOMException('', 'NotReadableError');
      };
    });
    await window.getByRole('button', { name: 'Ton testen' }).click();
    // The label of the chosen device has to come first, then the explanation, with any white space
    // or line break between them.
    expect(await window.getByRole('alert').innerText()).toMatch(
      /^Fake Audio Input 1\s+Das Mikrofon lässt sich nicht öffnen/,
    );
  });
});
