import { computed, effect, Injectable, inject, linkedSignal, type Signal, signal } from '@angular/core';
import { scan } from 'rxjs';
import { type Call, callParticipants, noActions } from '#features/calls/contract/call-model';
import { isGuest } from '#features/calls/shared/names-of-parties';
import { ActiveCallService, type ParticipantStatuses } from '#features/webrtc/contract/active-call';
import {
  type ActiveCallParticipantStatus,
  type Keeping,
  type RttMessageEntry,
  updateMessageList,
} from '#features/webrtc/contract/webrtc';
import { EqualityHelper } from '#foundation/contract/equality';
import { buttons, type CallButtonType } from '../buttons/call-buttons';
import { Conferences } from '../conference/conferences';
import { speaksHere } from '../conference/participants';
import { OpenPanels } from '../panels/open-panels';
import { CallPlaces } from '../places/call-places';
import { secondsTick } from '../shared/seconds-tick';
import { connectionTrouble } from './connection-trouble';
import { followCall } from './follow';

const reminderMsecs = 5000;

const stops = { recording: 'canRecordStop', transcribing: 'canTranscribeStop' } as const;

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

/** The texts of others as they were last in sight, by who wrote them when: a call may go on under another id. */
@Injectable({ providedIn: 'root' })
class ReadTexts {
  readonly all = signal<ReadonlyMap<string, string>>(new Map());
}

/** What everybody who shows a call says about it. Of a conference, all calls count, whoever takes part in them. */
export function injectCallSigns(shown: () => Call | undefined): CallSigns {
  const [service, conferences] = [inject(ActiveCallService), inject(Conferences)];
  const [places, panels] = [inject(CallPlaces), inject(OpenPanels)];
  const calls = computed(() => {
    const call = shown();
    return call ? conferences.togetherWith(call) : [];
  });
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
    const { muteWarning: warning = 'None', silenced } = ownStatus() ?? {};
    // Colleagues see themselves muted, and can ask the server to be heard again.
    if (silenced && !call()?.calls.length)
      return { icon: 'mic-off', tone: 'warning', text: 'activecall.silenced' };
    if (call()?.state !== 'Open' || warning === 'None') return false;
    // Who has coughed once is not reminded of it for the rest of the conference.
    if (warning === 'SpeakingWhileMute' && now() - spokenAt() > reminderMsecs) return false;
    const help =
      call()?.callActionInfo.canUnmuteLocal && ({ press: 'MuteLocal', action: 'activecall.unmute' } as const);
    return { icon: 'mic-off', tone: 'warning', text: `activecall.warning.${warning}`, ...help };
  };

  const texts = followCall(
    callId,
    (id) =>
      service
        .observeRttMessages(id)
        .pipe(scan((list, entry) => updateMessageList(entry, list), [] as readonly RttMessageEntry[])),
    [],
  );
  const written = computed(
    () =>
      new Map(
        texts()
          .filter(({ sender, text }) => sender && text)
          .map(({ messageId, sender, text, timestamp }) => [`${sender} ${timestamp} ${messageId}`, text]),
      ),
  );
  const read = inject(ReadTexts).all;
  const isNews = () => [...written()].some(([id, text]) => read().get(id) !== text);
  effect(() => {
    const open = call();
    const isInSight = open && panels.panelOf(open) === 'RttChat' && places.placeOf(open) !== 'Line';
    if (isInSight && isNews()) read.update((before) => new Map([...before, ...written()]));
  });

  /** Colleagues know the sign. A guest reads a sentence, and where nobody can tell him, the colleagues do. */
  const keepingNews = (type: 'Record' | 'Transcribe', how: Keeping): CallSign | false => {
    const { [how]: isKept, [`${how}Shown` as const]: isShown } = call()?.callActionInfo ?? noActions;
    const sign: CallSign = { icon: buttons[type].icon, tone: 'warning', text: `activecall.${how}` };
    if (!call()?.calls.length) return isKept && { ...sign, text: `${sign.text}.told` };
    const misses = !isShown && calls().some(({ callActionInfo }) => callActionInfo[how]);
    return misses && callParticipants(calls()).some(isGuest) && { ...sign, text: `${sign.text}.untold` };
  };

  const states = (): readonly (CallSign | false)[] => {
    const { callActionInfo: info, state } = call() ?? {};
    const kept = (type: 'Record' | 'Transcribe', text: string, how: Keeping) => {
      const sign: CallSign = { icon: buttons[type].icon, tone: 'danger', text };
      const canStop = calls().some(({ callActionInfo: each }) => each[how] && each[stops[how]]);
      if (!calls().some(({ callActionInfo }) => callActionInfo[how])) return false;
      return canStop ? { ...sign, press: type, action: `${text}.stop` } : sign;
    };
    const hands = [...statuses()].filter(([id, { attention }]) => id !== '0' && attention).length;
    const trouble = state === 'Open' && connectionTrouble(statuses());
    return [
      kept('Record', 'activecall.recording', 'recording'),
      kept('Transcribe', 'activecall.transcribing', 'transcribing'),
      !!info?.muteRemote && {
        icon: 'speaker-off',
        tone: 'accent',
        text: 'activecall.remoteMuted',
        press: 'Sound',
        action: 'callCard.tool.Sound',
      },
      !!info?.requestingAttention && { icon: 'attention', tone: 'warning', text: 'activecall.attentionOwn' },
      hands > 0 && { icon: 'attention', tone: 'warning', text: 'activecall.attentionCount', count: hands },
      !!trouble && { icon: 'warning', tone: 'danger', text: `activecall.${trouble}` },
    ];
  };
  const news = (): readonly (CallSign | false)[] => [
    microphone(),
    keepingNews('Record', 'recording'),
    keepingNews('Transcribe', 'transcribing'),
    isNews() && {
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
