import { Component, computed, effect, inject, input, linkedSignal, signal, untracked } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import {
  isSameRequest,
  tileStyle,
  type VideoLayoutMethod,
  videoLayoutRequest,
  videoLayouts,
} from '#features/calls/contract/tiles';
import type { ActiveCallParticipants, ParticipantStatuses } from '#features/webrtc/contract/active-call';
import { EqualityHelper } from '#foundation/contract/equality';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { picturesOf, volumeOf } from '../conference/participants';
import { ActiveCallControlsService } from '../contract/active-call-controls';
import { ActiveCallParticipantComponent } from './active-call-participant.component';
import { elementSize } from './element-size';
import {
  type Candidate,
  checkFocusByVolume,
  checkForFocusByMixed,
  checkForFocusByStreamType,
  type FocusState,
  noFocus,
  withSpeakerInSight,
} from './focus';
import { type ManualPosition, MovableDirective, positionIn } from './movable';
import { VolumeFocusCalculator } from './volume-focus';

const gap = 8;
/** Of the own picture, as the styles have it. */
const [narrowestOwn, widestOwn, ownRatio] = [96, 176, 1.6];
/** Beyond this share of the large picture, the others float over it rather than be squeezed. */
const hoverPercentage = 85;

const isFocusMethod = (method: VideoLayoutMethod) => method.startsWith('Focus');

interface OrderQuestion {
  readonly ids: readonly string[];
  /** How many of them can be seen at once. */
  readonly inSight: number;
  readonly speaker?: string;
}

/** Everybody in a call: all alike, or one of them large beside the others. */
@Component({
  selector: 'call-stage',
  imports: [ActiveCallParticipantComponent, MovableDirective, TooltipDirective, TranslatePipe],
  templateUrl: './call-stage.component.html',
  styleUrl: './call-stage.component.css',
})
export class CallStageComponent {
  readonly call = input.required<Call>();
  readonly participants = input.required<ActiveCallParticipants>();
  readonly statuses = input.required<ParticipantStatuses>();

  private readonly controls = inject(ActiveCallControlsService);
  private readonly chosen = dataEventToSignal(this.controls.callLayoutCalculatorIdentifier);
  private readonly focusMode = dataEventToSignal(this.controls.focusSelectionMode);
  private readonly onlyVideo = dataEventToSignal(this.controls.hideUserWithoutVideo);
  private readonly ownInRow = dataEventToSignal(this.controls.showMyOwnUser);

  protected readonly isConference = computed(() => !!this.call().conferenceId || this.others().length > 1);
  private readonly others = computed(() => {
    const { others } = this.participants();
    const seen = others.filter((participant) => picturesOf(participant).length);
    return this.onlyVideo() && others.length > 1 && seen.length ? seen : others;
  });
  private readonly inRow = computed(() => {
    const { me } = this.participants();
    return this.ownInRow() && me ? [...this.others(), me] : this.others();
  });
  /** The own picture, while it floats above the others. */
  protected readonly floating = computed(() => {
    const { me } = this.participants();
    return !this.ownInRow() && me && picturesOf(me).length ? me : undefined;
  });
  /** Beside the strip of the others, whose names it would cover. */
  protected readonly ownPlace = computed<ManualPosition>(() => {
    const { x = 0, y = 0 } = (this.side().length && this.layout().participantsArea) || {};
    const { width, height } = this.size();
    const own = Math.min(Math.max(width / 5, narrowestOwn), widestOwn);
    const box = { left: (x || width + gap) - gap - own, top: (y || height + gap) - gap - own / ownRatio };
    return positionIn({ left: 0, top: 0, width, height }, { ...box, width: own, height: own / ownRatio });
  });
  private readonly byId = computed(() => new Map(this.inRow().map((one) => [one.id, one])));
  protected readonly participant = (id: string) => this.byId().get(id);

  private readonly prefersSpeakers = dataEventToSignal(this.controls.preferSpeakers);
  private readonly speaker = signal<string | undefined>(undefined);
  private readonly focus = signal<FocusState>(noFocus);
  protected readonly hideSide = signal(false);
  private readonly percentage = signal(75);
  private readonly size = elementSize();

  private readonly method = computed<VideoLayoutMethod>(() => {
    const chosen = this.chosen() ?? 'Grid';
    const wanted = isFocusMethod(chosen) || this.focus().focusLayout;
    if (wanted && this.inRow().length > 1) return isFocusMethod(chosen) ? chosen : 'Focus';
    return isFocusMethod(chosen) ? 'Grid' : chosen;
  });
  private readonly request = computed(
    () => {
      const { focused } = this.focus();
      const ids = this.inRow().map(({ id }) => id);
      const hidesOthers = isFocusMethod(this.method()) && this.hideSide();
      return videoLayoutRequest({
        method: this.method(),
        availableWidth: this.size().width,
        availableHeight: this.size().height,
        participantIds: hidesOthers ? [focused ?? ids[0]!] : ids,
        focusParticipantId: focused,
        focusParticipantPercentage: this.percentage(),
        focusParticipantsHover: this.percentage() > hoverPercentage,
        focusSeparatorWidth: gap,
        gap,
      });
    },
    { equal: isSameRequest },
  );
  protected readonly layout = computed(() =>
    videoLayouts[this.request().method].calculateLayout(this.request()),
  );
  protected readonly isSplit = computed(() => isFocusMethod(this.method()));
  protected readonly large = computed(() => {
    const { participantFocused, rectByParticipantId } = this.layout();
    return participantFocused ? [participantFocused] : [...rectByParticipantId.keys()];
  });
  protected readonly side = computed(() => {
    const { participantFocused, rectByParticipantId } = this.layout();
    return participantFocused
      ? [...rectByParticipantId.keys()].filter((id) => id !== participantFocused)
      : [];
  });
  /** Of those beside the large picture, whose strip may be too short for all. */
  private readonly order = linkedSignal<OrderQuestion, readonly string[]>({
    source: () => {
      const { participantsArea, rectByParticipantId } = this.layout();
      const fits = (id: string) => {
        const { y = 0, height = 0 } = rectByParticipantId.get(id) ?? {};
        return y + height <= (participantsArea?.height ?? 0);
      };
      const speaker = this.prefersSpeakers() ? this.speaker() : undefined;
      return { ids: this.side(), inSight: this.side().filter(fits).length, speaker };
    },
    computation: ({ ids, inSight, speaker }, last) => {
      const known = (last?.value ?? []).filter((id) => ids.includes(id));
      const order = [...known, ...ids.filter((id) => !known.includes(id))];
      return withSpeakerInSight(order, speaker, inSight);
    },
  });
  /** The pictures stay where they are in the page, or they would stop; only their places change. */
  protected readonly seats = computed(() => {
    const { rectByParticipantId } = this.layout();
    return new Map(this.order().map((id, index) => [id, rectByParticipantId.get(this.side()[index]!)]));
  });
  protected readonly tileStyle = tileStyle;

  constructor() {
    const callId = computed(() => this.call().callId);
    const candidates = computed(() => this.candidates(), { equal: EqualityHelper.equals });
    let calculator = new VolumeFocusCalculator();
    effect(() => {
      callId();
      calculator = new VolumeFocusCalculator();
      this.focus.set(noFocus);
    });
    effect(() => {
      const others = candidates();
      if (this.focusMode() === 'ScreenType')
        this.focus.update((state) => checkForFocusByStreamType(state, others));
    });
    effect(() => {
      calculator.addListVolume(
        Array.from(this.statuses(), ([id, status]) => ({ id, volume: volumeOf(status) })),
      );
      if (this.focusMode() === 'Mixed') {
        const levelOf = (id: string) => {
          const status = this.statuses().get(id);
          return status ? volumeOf(status) : Number.MAX_VALUE;
        };
        this.focus.update((state) => checkForFocusByMixed(state, candidates(), levelOf));
      }
      const speaker = calculator.getActive();
      this.speaker.set(speaker);
      if (this.focusMode() !== 'Audio') return;
      const focusLayout = untracked(this.isSplit);
      this.focus.update((state) =>
        checkFocusByVolume({ ...state, focusLayout }, untracked(candidates), speaker),
      );
    });
  }

  /** The user has chosen how to see all of them, and no longer one. */
  arrange(): void {
    this.focus.update(({ screens }) => ({ ...noFocus, screens }));
  }

  protected choose(focused: string): void {
    this.focus.update((state) => ({ ...state, focused, focusLayout: true, manual: true }));
  }

  protected moveSeparator(event: PointerEvent): void {
    const handle = event.target as HTMLElement;
    const stage = handle.offsetParent?.getBoundingClientRect();
    if (!stage || !handle.hasPointerCapture(event.pointerId)) return;
    const { clientX, clientY, movementX, movementY } = event;
    const pointer = { x: clientX - stage.left, y: clientY - stage.top, movementX, movementY };
    const change = videoLayouts[this.method()].moveSeparator(pointer, { x: 0, y: 0, ...this.size() }, gap);
    if (change) this.percentage.update((percentage) => percentage + change);
  }

  /** Those who share their screen in the order in which they began. */
  private candidates(): readonly Candidate[] {
    const since = (id: string) => Number(this.participant(id)?.mediaTracks?.screen?.mid ?? 0);
    return this.others()
      .map((participant) => {
        const kinds = picturesOf(participant).map(({ kind }) => kind);
        const { id } = participant;
        return { id, sharesScreen: kinds.includes('Screen'), showsCamera: kinds.includes('Video') };
      })
      .sort((a, b) => since(a.id) - since(b.id));
  }
}
