import { computed, effect, inject, linkedSignal, type Signal } from '@angular/core';
import { map, scan } from 'rxjs';
import type { Call } from '#features/calls/contract/call-model';
import { ActiveCallService, type ParticipantStatuses } from '#features/webrtc/contract/active-call';
import {
  type ActiveCallParticipantStatus,
  type RttMessageEntry,
  updateMessageList,
} from '#features/webrtc/contract/webrtc';
import { EqualityHelper } from '#foundation/contract/equality';
import type { CallButtonType } from './call-buttons';
import { CallPlaces } from './call-places';
import { connectionTrouble } from './connection-trouble';
import { followCall } from './follow';
import { speaksHere } from './participants';
import { secondsTick } from './seconds-tick';

const reminderMsecs = 5000;

/** Something about a call that nobody is to overlook. */
export interface CallSign {
  readonly icon: string;
  readonly tone: 'accent' | 'warning' | 'danger';
  readonly text: string;
  readonly count?: number;
  /** What the user can do about it, and how that is called. */
  readonly press?: CallButtonType;
  readonly action?: string;
}

export interface CallSigns {
  /** How the call stands, for a word or an icon each. */
  readonly states: Signal<readonly CallSign[]>;
  /** What the user has to know now, or people wait for nothing: a sentence each. */
  readonly news: Signal<readonly CallSign[]>;
  /** How everybody is doing, by their ids; "0" is the user. */
  readonly statuses: Signal<ParticipantStatuses>;
}

/** What everybody who shows a call says about it. A conference consists of several, and is recorded when one of them is. */
export function injectCallSigns(calls: () => readonly Call[]): CallSigns {
  const [service, places] = [inject(ActiveCallService), inject(CallPlaces)];
  /** The sound runs over one of them. */
  const call = computed(
    () => calls().find(({ callActionInfo }) => callActionInfo.currentWebRtcCall) ?? calls()[0],
  );
  const callId = computed(() => call()?.callId ?? '');
  const statuses = followCall(
    callId,
    (id) => service.observeActiveCallParticipantStatuses(id),
    new Map() as ParticipantStatuses,
  );
  /** The last one stays known when the call goes on at another device. */
  const ownStatus = computed(() => (call()?.onThisDevice ? statuses().get('0') : undefined));
  const spokenAt = linkedSignal<ActiveCallParticipantStatus | undefined, number>({
    source: ownStatus,
    computation: (status, last) => (status && speaksHere(status) ? Date.now() : (last?.value ?? 0)),
  });
  const now = secondsTick();
  const microphone = (): CallSign | false => {
    const warning = ownStatus()?.muteWarning ?? 'None';
    if (call()?.state !== 'Open' || warning === 'None') return false;
    // Who has coughed once is not reminded of it for the rest of the conference.
    if (warning === 'SpeakingWhileMute' && now() - spokenAt() > reminderMsecs) return false;
    const help =
      call()?.callActionInfo.canUnmuteLocal && ({ press: 'MuteLocal', action: 'activecall.unmute' } as const);
    return { icon: 'mic-off', tone: 'warning', text: `activecall.warning.${warning}`, ...help };
  };

  /** How much the others have written to the user. */
  const written = followCall(
    callId,
    (id) =>
      service.observeRttMessages(id).pipe(
        scan((list, entry) => updateMessageList(entry, list), [] as readonly RttMessageEntry[]),
        map((list) => list.reduce((sum, { sender, text }) => sum + (sender ? text.length : 0), 0)),
      ),
    0,
  );
  effect(() => {
    const shown = call();
    if (shown && places.panelOf(shown) === 'RttChat' && places.placeOf(shown) !== 'Line')
      places.markRead(shown, written());
  });

  const states = (): readonly (CallSign | false)[] => {
    const { callActionInfo: info, state } = call() ?? {};
    const recorded = calls().filter(({ callActionInfo }) => callActionInfo.recording);
    const canStop = recorded.some(({ callActionInfo }) => callActionInfo.canRecordStop);
    const stop = canStop && ({ press: 'Record', action: 'activecall.recording.stop' } as const);
    const hands = [...statuses()].filter(([id, { attention }]) => id !== '0' && attention).length;
    const trouble = state === 'Open' && connectionTrouble(statuses());
    return [
      recorded.length > 0 && { icon: 'record', tone: 'danger', text: 'activecall.recording', ...stop },
      !!info?.muteRemote && { icon: 'speaker-off', tone: 'accent', text: 'activecall.remoteMuted' },
      !!info?.requestingAttention && { icon: 'attention', tone: 'warning', text: 'activecall.attentionOwn' },
      hands > 0 && { icon: 'attention', tone: 'warning', text: 'activecall.attentionCount', count: hands },
      !!trouble && { icon: 'warning', tone: 'danger', text: `activecall.${trouble}` },
    ];
  };
  const news = (): readonly (CallSign | false)[] => [
    microphone(),
    written() > places.readOf(callId()) && {
      icon: 'edit',
      tone: 'warning',
      text: 'activecall.rtt.news',
      press: 'RttChat',
      action: 'activecall.rtt.read',
    },
  ];
  // Sound levels come many times a second.
  const listOf = (signs: () => readonly (CallSign | false)[]) =>
    computed(() => signs().filter((sign) => !!sign), { equal: EqualityHelper.equals });
  return { states: listOf(states), news: listOf(news), statuses };
}
