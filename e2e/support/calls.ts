import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import type { TestApp } from './app';
import type { User } from './server';

/** What has come in since the page was opened. */
interface Received {
  readonly audio: number;
  readonly video: number;
  readonly energy: number;
}

/** A single beep of the pretended microphone has a thousand times as much energy. */
const silence = 1e-4;

/** Reads the browser's own figures, whatever the page says about its calls. */
export function watchMedia(): void {
  const received = new Map<RTCPeerConnection, Received>();
  const tracks: MediaStreamTrack[] = [];
  let question = Promise.resolve();

  const count = async (connection: RTCPeerConnection) => {
    const sum = { audio: 0, video: 0, energy: 0 };
    for (const report of (await connection.getStats()).values()) {
      if (report.type !== 'inbound-rtp') continue;
      sum[report.kind as 'audio' | 'video'] += report.packetsReceived;
      sum.energy += report.totalAudioEnergy ?? 0;
    }
    // A closed connection reports nothing any more, but what it brought was heard.
    if (connection.connectionState !== 'closed') received.set(connection, sum);
  };
  const countAll = () => Promise.all([...received.keys()].map(count));
  setInterval(countAll, 100);

  globalThis.RTCPeerConnection = class extends RTCPeerConnection {
    constructor(configuration?: RTCConfiguration) {
      super(configuration);
      received.set(this, { audio: 0, video: 0, energy: 0 });
    }
  };
  const { getUserMedia } = navigator.mediaDevices;
  navigator.mediaDevices.getUserMedia = async function (constraints) {
    await question;
    const stream = await getUserMedia.call(this, constraints);
    tracks.push(...stream.getTracks());
    return stream;
  };
  const { clone } = MediaStreamTrack.prototype;
  MediaStreamTrack.prototype.clone = function () {
    const track = clone.call(this);
    tracks.push(track);
    return track;
  };

  const media = {
    received: async () => {
      await countAll();
      const sum = (name: keyof Received) => [...received.values()].reduce((all, one) => all + one[name], 0);
      return { audio: sum('audio'), video: sum('video'), energy: sum('energy') };
    },
    openTracks: () => tracks.filter(({ readyState }) => readyState === 'live').length,
    /** The user thinks about it, until the result is called. */
    hesitate: () => {
      const { promise, resolve } = Promise.withResolvers<void>();
      question = promise;
      Object.assign(media, { allow: resolve });
    },
    /** The user has refused it, until the result is called. */
    refuse: () => {
      question = Promise.reject(new DOMException('', 'NotAllowedError'));
      question.catch(() => {});
      Object.assign(media, {
        allow: () => {
          question = Promise.resolve();
        },
      });
    },
  };
  Object.assign(globalThis, { media });
}

/** One client, as its user handles it and as the browser measures it. */
export class Phone {
  private constructor(
    private readonly page: Page,
    private readonly photograph: (name: string) => Promise<void>,
  ) {}

  static async open(app: TestApp, user: User): Promise<Phone> {
    const page = await app.open({ user }, '?devpage=calls', watchMedia);
    const phone = new Phone(page, (name) => app.photograph(page, name));
    // Several at once take their time, on a machine that does other things besides.
    await phone.button('Anrufen').and(page.locator(':enabled')).waitFor({ timeout: 120_000 });
    return phone;
  }

  async dial(number: string, media = 'Audio'): Promise<void> {
    await this.page.getByLabel('Medien').selectOption(media);
    await this.page.getByLabel('Nummer').fill(number);
    await this.click('Anrufen');
  }

  /** Acts on the latest call. */
  click(name: string): Promise<void> {
    return this.button(name).first().click();
  }

  /** For two who act at the same moment: whoever is later may find the button gone. */
  async aimAt(name: string): Promise<() => Promise<void>> {
    const button = await this.button(name).first().elementHandle();
    return () => button!.evaluate((element) => (element as HTMLElement).click());
  }

  /** What the page says of the latest call. */
  async shows(...texts: string[]): Promise<void> {
    const state = this.page.locator('article output').first();
    for (const text of texts) await state.filter({ hasText: text }).waitFor();
  }

  /** As the dial codes name it. */
  async callId(): Promise<string> {
    const id = await this.page.locator('article small').first().innerText();
    return id.split('_')[0]!;
  }

  async received(): Promise<Received> {
    return this.page.evaluate('media.received()');
  }

  /** From now on. */
  async hears(): Promise<void> {
    const before = await this.received();
    await expect.poll(async () => (await this.received()).energy).toBeGreaterThan(before.energy + 0.01);
  }

  async sees(): Promise<void> {
    const before = await this.received();
    await expect.poll(async () => (await this.received()).video).toBeGreaterThan(before.video + 20);
  }

  /** What was said before may still be on its way. */
  async hearsNothing(): Promise<void> {
    await expect.poll(() => this.listen()).toBeLessThan(silence);
  }

  async hearsNothingWhile(action: () => Promise<unknown>): Promise<void> {
    const before = await this.received();
    await action();
    await this.listen();
    expect((await this.received()).energy - before.energy).toBeLessThan(silence);
  }

  /** How loud the next second is. Packets go on in silence, as a silent line is not a broken one. */
  private async listen(): Promise<number> {
    const before = await this.received();
    await expect.poll(async () => (await this.received()).audio).toBeGreaterThan(before.audio + 50);
    return (await this.received()).energy - before.energy;
  }

  async hasClosedDevices(): Promise<void> {
    await expect.poll(() => this.page.evaluate('media.openTracks()')).toBe(0);
  }

  /** Through the speaker, whatever comes in over the line. */
  async plays(): Promise<void> {
    await this.page.waitForFunction(() => {
      const element = document.querySelector<HTMLAudioElement>('#remoteAudio');
      return element?.srcObject && !element.paused;
    });
  }

  hesitate = () => this.page.evaluate('media.hesitate()');
  refuse = () => this.page.evaluate('media.refuse()');
  allow = () => this.page.evaluate('media.allow()');

  private readonly button = (name: string) => this.page.getByRole('button', { name, exact: true });
}
