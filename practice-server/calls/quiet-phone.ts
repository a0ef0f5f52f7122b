import { CallSendQueryContent, CallSignal, Invite } from '#api/messages/call-signals';
import type { Clock } from '#foundation/clock';
import type { CallEngine } from './engine';
import type { Phone } from './phones';
import { QuietMedia } from './quiet-media';

interface Habits {
  /** Somebody picks it up after so many milliseconds; otherwise it rings until it is told to stop. */
  readonly answersAfter?: number;
}

/** A phone that is no client: it rings, talks and dials when it is told to, and nothing is heard of it. */
export class QuietPhone {
  readonly phone: Phone;
  private readonly media = new QuietMedia();
  /** The dialogs in which it rings or talks. */
  private readonly talks = new Map<
    string,
    { readonly offer?: string; readonly began?: boolean; open: boolean }
  >();
  /** Who waits until somebody answers. */
  private readonly waiting = new Map<string, () => void>();

  constructor(
    private readonly calls: CallEngine,
    private readonly clock: Clock,
    who: Phone,
    private readonly habits: Habits = {},
  ) {
    calls.phones.register(who, { push: (signal) => this.hear(signal) });
    this.phone = calls.phones.find(who.loginId, who.personId)!;
  }

  /** The call that it begins, or the reason why there is none. */
  dial(targetNumber: string, onOpen?: () => void, autoAnswerSeconds?: number): string | undefined {
    const invite = Invite.of({ targetNumber, sdp: this.media.offer() });
    const { signal } = this.calls.invite(this.phone, invite, autoAnswerSeconds);
    if (!signal?.dialogId) return undefined;
    this.talks.set(signal.dialogId, { began: true, open: true });
    if (onOpen) this.waiting.set(signal.dialogId, onOpen);
    return signal.callId;
  }

  /** Everything that rings, or only so many calls. */
  answer(most = Number.POSITIVE_INFINITY): void {
    const ringing = [...this.talks].filter(([, { open }]) => !open);
    for (const [dialogId, talk] of ringing.slice(0, most)) {
      talk.open = true;
      this.say(dialogId, { signalType: 'Ok', sdp: this.media.answer(talk.offer ?? '') });
    }
  }

  /** Ends what it does, or refuses what rings. */
  hangUp(): void {
    for (const [dialogId, { open }] of this.talks) {
      this.say(dialogId, { signalType: 'Bye', closedReason: open ? 'Ended' : 'Busy' });
    }
    this.talks.clear();
  }

  private hear({ signalType, dialogId = '', sdp = '' }: CallSignal): void {
    const talk = this.talks.get(dialogId);
    if (signalType === 'Bye') this.talks.delete(dialogId);
    else if (signalType === 'ChangeEndPoint')
      this.say(dialogId, { signalType: 'Invite', sdp: this.media.offer() });
    else if (signalType === 'Ok') {
      this.waiting.get(dialogId)?.();
      this.waiting.delete(dialogId);
    } else if (signalType === 'Invite' && talk?.open) {
      this.say(dialogId, { signalType: 'Ok', sdp: this.media.answer(sdp, talk.began) });
    } else if (signalType === 'Invite') {
      this.talks.set(dialogId, { offer: sdp, open: false });
      const { answersAfter } = this.habits;
      if (answersAfter !== undefined) this.clock.after(answersAfter, () => this.answer());
    }
  }

  private say(dialogId: string, signal: Parameters<typeof CallSignal.of<CallSignal>>[0]): void {
    const callSignal = CallSignal.of({ dialogId, ...signal });
    this.calls.send(this.phone, CallSendQueryContent.of({ dialogId, callSignal }));
  }
}
