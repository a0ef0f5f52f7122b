/*
 * Carries what each window wants to hear to the one place that owns the player. A RemoteRingTones
 * keeps the complete wish of its window and sends all of it after a change, so the receiver can
 * replace what it had instead of merging. serveRingTones holds the last wish of each sender and
 * drives the player with the combination of them all.
 */
import { EqualityHelper } from '../../../foundation/contract/equality';
import type { Remover } from '../../../foundation/contract/events';
import type { IpcBase } from '../../../foundation/contract/ipc';
import type { Target } from '../../../foundation/contract/windows';
import { AudioNotificationService, type RingToneInfo } from '../contract/ring-tones';

/** What a window wants to be heard. */
interface Wish {
  readonly webRtc?: readonly RingToneInfo[];
  readonly phone?: readonly RingToneInfo[];
  readonly callOpen?: boolean;
}

const channel = 'ringTones';

/** Asks the window that plays the tones for all. */
export class RemoteRingTones extends AudioNotificationService {
  private wish: Wish = {};

  constructor(private readonly ipc: IpcBase) {
    super();
  }

  playRingToneWebRtc = (webRtc: readonly RingToneInfo[]) => this.want({ webRtc });
  /**
   * The key is set to undefined rather than left out, because want spreads the change over the old
   * wish and a missing key would keep the old calls.
   */
  stopRingToneWebRtc = () => this.want({ webRtc: undefined });
  playRingTonePhone = (phone: readonly RingToneInfo[]) => this.want({ phone });
  stopRingTonePhone = () => this.want({ phone: undefined });
  setCallOpen = (callOpen: boolean) => this.want({ callOpen });

  destroy(): void {
    this.want({ webRtc: undefined, phone: undefined, callOpen: false });
  }

  private want(change: Wish): void {
    const wish = { ...this.wish, ...change };
    // A repeated play or stop with equal content sends no message.
    if (EqualityHelper.equals(wish, this.wish)) return;
    this.wish = wish;
    this.ipc.send('Api', channel, wish);
  }
}

/** Lets a tone play for as long as any window wants it; a window that has gone wants nothing. */
export function serveRingTones(ipc: IpcBase, player: AudioNotificationService): Remover {
  const wishes = new Map<Target, Wish>();
  const leaving = new Map<Target, Remover>();

  const update = (latest: Wish) => {
    // The latest wish comes first, so its calls win over those of other windows. If window 2 stops
    // while window 1 still has phone calls, find skips the undefined entry and the tone goes on.
    const wanted = [latest, ...wishes.values()];
    const webRtc = wanted.find((wish) => wish.webRtc)?.webRtc;
    const phone = wanted.find((wish) => wish.phone)?.phone;
    player.setCallOpen(wanted.some(({ callOpen }) => callOpen));
    if (webRtc) player.playRingToneWebRtc(webRtc);
    else player.stopRingToneWebRtc();
    if (phone) player.playRingTonePhone(phone);
    else player.stopRingTonePhone();
  };
  const forget = (window: Target) => {
    leaving.get(window)?.();
    leaving.delete(window);
    wishes.delete(window);
    update({});
  };

  const stop = ipc.on(channel, ({ senderId }, wish: Wish) => {
    wishes.set(senderId, wish);
    // One reset hook per window is enough, however many wishes it sends. A sender without a
    // numeric id gets none, so its wish stays until it sends another or serving ends.
    if (typeof senderId === 'number' && !leaving.has(senderId)) {
      leaving.set(
        senderId,
        ipc.registerOnWindowReset(senderId, () => forget(senderId)),
      );
    }
    update(wish);
  });
  return () => {
    stop();
    // Forgetting each window also removes its reset hook, and the last round leaves the player
    // with stops only.
    for (const window of [...wishes.keys()]) forget(window);
  };
}
