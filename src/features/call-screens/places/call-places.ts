import { computed, Injectable, inject, linkedSignal, type Signal, signal } from '@angular/core';
import { type Call, callHasCallId, markClosed } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { WindowHelper } from '#foundation/contract/windows';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import type { CallPanel } from '../buttons/call-buttons';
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

interface OpenPanel {
  readonly callId: string;
  /** Nothing where the user has put a note aside, during the call or after it. */
  readonly panel: CallPanel | undefined;
  readonly inConference: boolean;
  readonly isOver: boolean;
}

export const isRunning = ({ state }: Call) => state === 'Open' || state === 'Hold';

/** When a conference has begun, and when its people could hear each other. */
interface Since {
  readonly began: number;
  readonly talks: number | undefined;
}

/** Somebody may still be writing, though the call is over. */
const outlivesCall = (panel: CallPanel | undefined) => panel === 'Journal' || panel === 'RttChat';

function isOfUse({ conferenceId, state }: Call, { panel, inConference, isOver }: OpenPanel): boolean {
  if (!panel) return (state === 'Ended') === isOver;
  // Nobody hears the keys of a call that waits, and in a conference all do.
  if (panel === 'Keypad') return state === 'Open' && !!conferenceId === inConference;
  return outlivesCall(panel) || state !== 'Ended';
}

/** What goes on without the user ends for them. */
const asEnded = (call: Call) => (call.state === 'Ended' ? call : markClosed(call, 'OtherHangup', Date.now()));

/** Each keeps its place for as long as it lasts, and new ones come behind it. */
const inOrder = (calls: readonly Call[]) => calls.toSorted((a, b) => a.startClientTime - b.startClientTime);

/** Says where each of the user's calls stands in this window, and what is open with it. */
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
  /** The conference for which the user looks for somebody. */
  readonly invitesInto = signal<string | undefined>(undefined);
  private readonly panels = signal<readonly OpenPanel[]>([]);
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

  /** What is open with a call, wherever that stands; its note is, while it has one that isn't saved and nothing else is open. */
  panelOf(call: Call, place?: CallPlace): CallPanel | undefined {
    const at = this.placeOf(call);
    if (place && place !== at) return undefined;
    const open = this.find(call);
    if (!open) return this.drafts.idOf(call) ? 'Journal' : undefined;
    // The card of a conference shows them anyway.
    return open.panel === 'Participants' && at !== 'Screen' ? undefined : open.panel;
  }

  /** Whether the user has opened something with it. */
  isOpen({ id, calls }: Pick<CallCard, 'id' | 'calls'>, place: CallPlace = 'Card'): boolean {
    return this.invitesInto() === id || calls.some((call) => this.panelOf(call, place));
  }

  /** In place of the line in the top bar. */
  showCards(): void {
    for (const away of [this.minimized, this.inCallWindow]) away.set(false);
  }

  /** One at a time, also among the cards; the same once more closes it. */
  toggle(call: Call, panel: CallPanel): void {
    const before = this.panelOf(call);
    this.close(call);
    if (before !== panel && this.placeOf(call) === 'Card')
      for (const other of this.calls()) if (this.panelOf(other, 'Card')) this.leave(other);
    if (panel === 'Journal' && before !== panel) {
      this.drafts.begin(this.drafts.idOf(call) ?? call.callId);
      return;
    }
    this.drafts.dropEmpty(call);
    const next = before === panel ? undefined : panel;
    const isAside = panel === 'Journal' && this.drafts.idOf(call);
    if (!next && !isAside) return;
    const { callId, conferenceId, state } = call;
    const open = { callId, panel: next, inConference: !!conferenceId, isOver: state === 'Ended' };
    this.panels.update((panels) => [...panels, open]);
  }

  /** What has lost its use closes for good, and does not come back with it. */
  closeUseless(call: Call): void {
    this.panels.update((panels) =>
      panels.filter((open) => !callHasCallId(call, open.callId) || isOfUse(call, open)),
    );
  }

  closeByEscape(call: Call, event: Event): void {
    const panel = this.panelOf(call);
    const invites = !!call.conferenceId && this.invitesInto() === call.conferenceId;
    if (event.defaultPrevented || !(panel || invites)) return;
    event.preventDefault();
    if (panel) this.toggle(call, panel);
    else this.invitesInto.set(undefined);
  }

  /** The user turns to something else; what they write stays open until they are done with it. */
  leave(call: Call): void {
    if (!outlivesCall(this.panelOf(call))) this.close(call);
  }

  close(call: Call): void {
    this.panels.update((panels) => panels.filter(({ callId }) => !callHasCallId(call, callId)));
  }

  /** The calls of a place; one that is over stays there for as long as somebody writes about it, or is busy there. */
  keepUsed(
    shown: () => readonly Call[],
    place: CallPlace,
    isBusy: () => boolean = () => false,
  ): Signal<readonly Call[]> {
    return linkedSignal<{ now: readonly Call[]; isKept: (call: Call) => boolean }, readonly Call[]>({
      source: () => {
        const [all, busy] = [this.calls(), isBusy()];
        const isWritten = (call: Call) => outlivesCall(this.panelOf(call, place));
        // It may have got another number.
        const isSame = (one: Call, other: Call) =>
          callHasCallId(one, other.callId) || callHasCallId(other, one.callId);
        return {
          now: shown(),
          isKept: (call) => !all.some((one) => isSame(one, call)) && (busy || isWritten(call)),
        };
      },
      computation: ({ now, isKept }, last) =>
        inOrder([...now, ...(last?.value ?? []).filter(isKept).map(asEnded)]),
    });
  }

  private find(call: Call): OpenPanel | undefined {
    return this.panels().find((open) => callHasCallId(call, open.callId) && isOfUse(call, open));
  }
}
