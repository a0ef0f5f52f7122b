import { PromiseHelper } from '#foundation/contract/promises';

/** Who sleeps doesn't answer, so nobody can wait for all. */
const answerMsecs = 250;

interface Answers {
  /** What the logout would cost here. */
  losses(): readonly string[];
  hangUp(): unknown;
}

type Message = { readonly ask: keyof Answers } | { readonly answer: readonly string[] };

/** The tabs of this browser that share a login, and lose it together. */
export class OtherTabs {
  /** Older phones have none, and just one page. */
  private readonly channel: BroadcastChannel | undefined;
  private readonly heard: string[] = [];

  constructor(server: string | undefined, answers: Answers) {
    if (!('BroadcastChannel' in globalThis)) return;
    this.channel = new BroadcastChannel(`logout ${server}`);
    this.channel.onmessage = ({ data }: MessageEvent<Message>) => {
      if ('answer' in data) this.heard.push(...data.answer);
      else if (data.ask === 'hangUp') answers.hangUp();
      else this.channel?.postMessage({ answer: answers.losses() } satisfies Message);
    };
  }

  async losses(): Promise<readonly string[]> {
    this.heard.length = 0;
    await this.ask('losses');
    return [...this.heard];
  }

  /** Gives them the time to say goodbye. */
  hangUp(): Promise<void> {
    return this.ask('hangUp');
  }

  destroy(): void {
    this.channel?.close();
  }

  private async ask(ask: keyof Answers): Promise<void> {
    if (!this.channel) return;
    this.channel.postMessage({ ask } satisfies Message);
    await PromiseHelper.delay(answerMsecs);
  }
}
