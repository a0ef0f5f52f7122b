import { computed, Injectable, inject, linkedSignal, signal } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { WindowHelper } from '#foundation/contract/windows';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { isSameConference } from '../conference/other-members';
import { JournalDrafts } from '../journal/journal-drafts';

/** A card over everything else or in a list, the large view of the call screen, or one line in the top bar. */
export type CallPlace = 'Card' | 'Screen' | 'Line';

/** One call, or all of a conference. */
export interface CallCard {
  readonly id: string;
  readonly calls: readonly Call[];
  readonly first: Call;
}

export const isRunning = ({ state }: Call) => state === 'Open' || state === 'Hold';

/** When a conference has begun, and when its people could hear each other. */
interface Since {
  readonly began: number;
  readonly talks: number | undefined;
}

/** Each keeps its place for as long as it lasts, and new ones come behind it. */
export const inOrder = (calls: readonly Call[]) =>
  calls.toSorted((a, b) => a.startClientTime - b.startClientTime);

/** Says where each of the user's calls stands in this window. */
@Injectable({ providedIn: 'root' })
export class CallPlaces {
  private readonly list = dataEventToSignal(inject(CallControlService).ownActiveCalls);
  readonly calls = computed(() => inOrder(this.list()?.calls ?? []));
  /** Before the server has told, nobody knows whether there are any. */
  readonly areKnown = computed(() => !!this.list()?.serverTime);

  /** The ids of those that the call screen shows, while it is in sight. */
  readonly onScreen = signal<readonly string[] | undefined>(undefined);
  /** The user has the cards beside the center, where they cover nothing. */
  readonly inSideBar = signal(false);
  /** The running calls are in the top bar only, so that their cards cover nothing. */
  readonly minimized = signal(false);
  /** Another window shows them. */
  readonly inCallWindow = signal(false);
  private readonly drafts = inject(JournalDrafts);

  /** They began to ring while the screen showed something else, and nobody is to look for their buttons. */
  private readonly ringingCards = linkedSignal<
    { readonly calls: readonly Call[]; readonly onScreen: readonly string[] | undefined },
    readonly string[]
  >({
    source: () => ({ calls: this.calls(), onScreen: this.onScreen() }),
    computation: ({ calls, onScreen }, last) => {
      const isCard = (id: string) =>
        last?.value.includes(id) || (!!onScreen?.length && !onScreen.includes(id));
      const ringing = calls.filter(({ state }) => state === 'Ringing').map(({ callId }) => callId);
      return onScreen ? ringing.filter(isCard) : [];
    },
  });

  /** Since when there is a conference, and its people talk, whoever has come or gone meanwhile. */
  private readonly conferencesSince = linkedSignal<readonly Call[], ReadonlyMap<string, Since>>({
    source: this.calls,
    computation: (calls, last) => {
      const all = new Map<string, Since>();
      for (const { conferenceId, openClientTime, startClientTime } of calls) {
        if (!conferenceId) continue;
        const known = all.get(conferenceId) ?? last?.value.get(conferenceId);
        const talks = [known?.talks, openClientTime].filter((time) => !!time) as number[];
        all.set(conferenceId, {
          began: Math.min(known?.began ?? startClientTime, startClientTime),
          talks: talks.length ? Math.min(...talks) : undefined,
        });
      }
      return all;
    },
  });

  /** In the order in which they have begun. */
  cardsOf(calls: readonly Call[]): readonly CallCard[] {
    const began = ({ conferenceId, startClientTime }: Call) =>
      this.conferencesSince().get(conferenceId ?? '')?.began ?? startClientTime;
    const each = new Map(calls.toReversed().map((call) => [call.callId, call]));
    const ordered = [...each.values()].toReversed().toSorted((a, b) => began(a) - began(b));
    const cards = Map.groupBy(ordered, ({ callId, conferenceId }) => conferenceId || callId);
    return Array.from(cards, ([id, members]) => ({ id, calls: members, first: members[0]! }));
  }

  talksSince({ conferenceId, openClientTime }: Call): number {
    return this.conferencesSince().get(conferenceId ?? '')?.talks ?? openClientTime;
  }

  /** Whether the call screen may show it; a window of its own has no cards beside it. */
  readonly isForScreen = ({ callId }: Call) =>
    WindowHelper.inWindow('Call') || !this.ringingCards().includes(callId);

  private readonly lines = computed(() => this.calls().filter((call) => this.placeOf(call) === 'Line'));
  /** There is room for one, and the user talks in it, if there is such a call. */
  readonly inLine = computed(() => {
    const lines = this.lines();
    return lines.find(({ state }) => state === 'Open') ?? lines.find(isRunning) ?? lines[0];
  });
  /** How many others run, and must not be forgotten. */
  readonly behindLine = computed(() => {
    const shown = this.inLine();
    const others = this.lines().filter((call) => isRunning(call) && call !== shown);
    return others.filter((call) => shown && !isSameConference(call, shown)).length;
  });

  placeOf(call: Call): CallPlace {
    const onScreen = this.onScreen() ?? [];
    if (onScreen.includes(call.callId)) return 'Screen';
    if (this.inSideBar()) return 'Card';
    const isAway = this.minimized() || this.inCallWindow() || onScreen.length > 0;
    // A talk that was small ends small, unless there is a note to finish, or the other side has gone while the line shows another call.
    const isKnown = call.closeReason === 'LocalHangup' || !this.calls().some(isRunning);
    const hasTalked = call.state === 'Ended' && !!call.openClientTime && isKnown && !this.drafts.idOf(call);
    return (isRunning(call) || hasTalked) && isAway ? 'Line' : 'Card';
  }

  /** In place of the line in the top bar. */
  showCards(): void {
    for (const away of [this.minimized, this.inCallWindow]) away.set(false);
  }
}
