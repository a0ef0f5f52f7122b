import type { Clock } from '#foundation/clock';
import { RejectionReason } from '#foundation/contract/errors';
import { getLogger } from '#foundation/contract/logging';
import type { MediaStreamType } from '../contract/media';
import type { MediaSource } from './media-errors';

export type MediaAccess = 'Granted' | 'Denied' | 'Unknown';

/** What the desktop host answers for its system, which may ask the user. */
export interface SystemMediaAccess {
  requestMediaAccessAudio(): Promise<MediaAccess>;
  requestMediaAccessVideo(): Promise<MediaAccess>;
  requestMediaAccessScreen(): Promise<MediaAccess>;
}

type Kind = 'Audio' | 'Video' | 'Screen';

const kinds: readonly Kind[] = ['Audio', 'Video', 'Screen'];
const sources: Record<Kind, MediaSource> = {
  Audio: 'accessMic',
  Video: 'accessCamera',
  Screen: 'accessDesktopCapturer',
};
const renewalMsecs = 60_000;
const log = getLogger('MediaAccess');

/** Some systems let a program use a device only after the user has agreed there, whatever the page may do. */
export class MediaAccessCheck {
  private readonly answers = new Map<Kind, { readonly access: MediaAccess; readonly time: number }>();

  /** Without a system to ask, everything is allowed. */
  constructor(
    private readonly clock: Clock,
    private readonly system?: SystemMediaAccess,
  ) {}

  /** Fails with words for the user when the system refuses. */
  async requestMediaAccess(type: MediaStreamType, debugInfo = ''): Promise<void> {
    if (!this.system) return;
    const needed: Kind[] = type === 'Video' || type === 'Screen' ? ['Audio', type] : ['Audio'];
    const asked = needed.filter((kind) => !this.isFresh(kind));
    for (const kind of asked) await this.ask(kind);

    const access = this.answers.get(needed.at(-1)!)?.access;
    log.d(`Media access for ${type}:`, access)();
    if (access === 'Granted') return;
    const refused = asked.at(-1) ?? (type === 'ScreenVideo' ? 'Video' : type);
    throw RejectionReason.from('NotAllowedError', {
      titleKey: `error.media.${sources[refused]}.notAllowed`,
      titleArgs: debugInfo,
      hideReason: true,
    });
  }

  /** Asks for whatever the system has not decided yet; a refusal shows when the device is needed. */
  async ensureAll(): Promise<void> {
    for (const kind of kinds) {
      const { access = 'Unknown' } = this.answers.get(kind) ?? {};
      if (access === 'Unknown') await this.requestMediaAccess(kind).catch(() => {});
    }
  }

  private isFresh(kind: Kind): boolean {
    const answer = this.answers.get(kind);
    return !!answer && this.clock.now() - answer.time < renewalMsecs;
  }

  private async ask(kind: Kind): Promise<void> {
    let access: MediaAccess = 'Unknown';
    try {
      access = (await this.system?.[`requestMediaAccess${kind}`]()) ?? 'Unknown';
    } catch (error) {
      log.reason(`Cannot ask for access: ${kind}`, error)();
    }
    this.answers.set(kind, { access, time: this.clock.now() });
  }
}
