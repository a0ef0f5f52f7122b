import type { CallDeviceSettings } from '#features/calls/contract/call-control-settings';
import { defaultSounds } from '#features/calls/contract/sound-settings';
import type { MediaStreamType, ScreenOptions, UserMediaStreams } from '#features/webrtc/contract/media';
import { filterStream } from '#features/webrtc/effects/filter-stream';
import { createMedia } from '#features/webrtc/media/create-media';
import { systemClock } from '#foundation/clock';
import { DataEventDispatcher } from '#foundation/contract/events';

/** What the browser has opened for the page, to see that nothing stays open. */
const captured: MediaStreamTrack[] = [];

for (const name of ['getUserMedia', 'getDisplayMedia'] as const) {
  const original = navigator.mediaDevices[name].bind(navigator.mediaDevices);
  navigator.mediaDevices[name] = async (constraints) => {
    page.asked.push(name);
    await page.question;
    const stream = await original(constraints);
    captured.push(...stream.getTracks());
    return stream;
  };
}

const settings = new DataEventDispatcher<Partial<CallDeviceSettings>>({});
const errors: string[] = [];

/** Own media of a call, as one of its connections gets them. */
class Connection {
  streams?: UserMediaStreams;
  /** Everything that was sent, in a few words. */
  readonly sent: string[] = [];
  readonly opened: Promise<unknown>;
  private readonly subscription;

  constructor(id: number, type: MediaStreamType, options?: ScreenOptions) {
    const { promise, resolve } = Promise.withResolvers<unknown>();
    this.opened = promise;
    const end = (how: string) => {
      this.sent.push(how);
      resolve(how);
    };
    this.subscription = page.userMedia.openUserMedia(`call ${id}`, id, type, options).subscribe({
      next: (streams) => {
        this.streams = streams;
        this.sent.push(streams.mute ? `${streams.type} muted` : streams.type);
        resolve(streams);
      },
      error: () => end('failed'),
      complete: () => end('taken'),
    });
  }

  close(): void {
    this.subscription.unsubscribe();
  }
}

const page = {
  ...createMedia({
    clock: systemClock,
    callDeviceSettings: settings as DataEventDispatcher<CallDeviceSettings>,
    audioNotificationSettings: new DataEventDispatcher(defaultSounds),
    publishError: (key, args) => errors.push(`${key}: ${args}`),
  }),
  settings,
  errors,
  asked: [] as string[],
  /** Everything that captures waits for it, as for a user who has not answered yet. */
  question: Promise.resolve(),
  filterStream,
  /** A person in a blue room, drawn again and again. */
  portrait(): MediaStream {
    const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 360 });
    const context = canvas.getContext('2d')!;
    const shape = (colour: string, x: number, y: number, width: number, height: number) => {
      context.fillStyle = colour;
      context.beginPath();
      context.ellipse(x, y, width, height, 0, 0, 7);
      context.fill();
    };
    setInterval(() => {
      shape('#88aacc', 320, 180, 640, 360);
      shape('#e8b894', 320, 130, 55, 75);
      shape('#333344', 320, 350, 150, 140);
      shape('#332211', 320, 80, 60, 40);
      for (const x of [302, 338]) shape('#ffffff', x, 119, 8, 4);
    }, 100);
    return canvas.captureStream();
  },
  connect: (id: number, type: MediaStreamType, options?: ScreenOptions) => new Connection(id, type, options),
  captured,
  live: () =>
    captured
      .filter(({ readyState }) => readyState === 'live')
      .map(({ kind }) => kind)
      .sort(),
  /** What comes out of the speaker. */
  heard(): string {
    const element = document.querySelector<HTMLAudioElement>('#remoteAudio')!;
    if (element.srcObject) return 'far end';
    const file = element.getAttribute('src')?.split('/').at(-1);
    if (!file || element.paused) return 'nothing';
    return element.loop ? `${file} again and again` : file;
  },
};

export type MediaPage = typeof page;
Object.assign(globalThis, { page });
