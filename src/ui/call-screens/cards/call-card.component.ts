/*
 * Shows one call and turns presses into requests to the call control. What it shows is derived
 * from the inputs: state, name, number and time from the call and the clock, the tools from
 * callTools, which also looks at the other calls and at whether there is a media service.
 * Answering, resuming, sending keys and forwarding run through CallActions, which tells the user
 * about refusals and errors. Its only state of its own is which panel, keypad or forward, stands
 * open.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { type Call, otherParty } from '../../calls/contract/call-model';
import { DialpadComponent } from '../../calls/shared/dialpad.component';
import { CallMediaService, type MediaStreamType, mediaStreamType } from '../../webrtc/contract/media';
import { AvatarComponent } from '../../widgets/avatar';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';
import { CallActions } from './call-actions';
import { CallPictureComponent } from './call-picture.component';
import { callTime, shownState } from './call-state';
import { callTools, type ToolName } from './call-tools';

const reason = 'call card';

/** One call: who it is, how it stands, and what can be done with it. */
@Component({
  selector: 'call-card',
  imports: [AvatarComponent, CallPictureComponent, DialpadComponent, TooltipDirective, TranslatePipe],
  templateUrl: './call-card.component.html',
  styleUrl: './call-card.component.css',
  host: { role: 'group', '[class]': `'call ink ' + state().look`, '[attr.aria-label]': 'name()' },
})
export class CallCardComponent {
  readonly call = input.required<Call>();
  /** Those with which it can be connected. */
  readonly others = input<readonly Call[]>([]);
  readonly now = input.required<number>();

  protected readonly actions = inject(CallActions);
  private readonly control = this.actions.control;
  /**
   * Null where nothing provides it; callTools then offers neither camera nor screen.
   */
  private readonly media = inject(CallMediaService, { optional: true });

  /**
   * Keyed by ToolName, so a tool added to the order in call-tools doesn't compile until it has an
   * entry here. The functions read the call when pressed, not when the card is made. The
   * conference can rely on a partner, as callTools offers it only while another call is open.
   */
  protected readonly tools: { readonly [T in ToolName]: Tool } = {
    silence: tool('speaker-off', () => this.control.silence(this.call())),
    mute: tool('mic', () => this.actions.toggleMute(this.call()), 'mic-off'),
    hold: tool('hold', () => this.control.hold(this.call())),
    keypad: tool('keypad', () => this.toggle('keypad')),
    camera: tool('video', () => this.toggleCamera()),
    screen: tool('screen', () => this.toggleScreen()),
    forward: tool('forward', () => this.toggle('forward')),
    voicemail: tool('voicemail', () => this.control.forwardToAnsweringMachine(this.call())),
    record: tool('record', () => this.toggleRecording()),
    connect: tool('merge', () => this.control.connectCalls(this.call(), this.partner()!)),
    conference: tool('conference', () => this.control.joinAdhocConference([this.call(), this.partner()!])),
    move: tool('laptop', () => this.control.moveToDevice(this.call())),
  };
  /** What stands open below the tools. */
  protected readonly extra = signal<'keypad' | 'forward' | undefined>(undefined);

  protected readonly state = computed(() => shownState(this.call()));
  protected readonly other = computed(() => otherParty(this.call()));
  /**
   * An anonymous party without a display name gets an empty name, even if a number is known.
   */
  protected readonly name = computed(() => {
    const { displayName, anonymous } = this.other() ?? {};
    return displayName || (anonymous ? '' : this.number());
  });
  protected readonly number = computed(() => {
    const { internalNumber, externalNumber } = this.other() ?? {};
    return internalNumber || externalNumber || '';
  });
  protected readonly time = computed(() => {
    const { since } = this.state();
    return since && callTime(this.now() - since);
  });
  /** A call that waits or is over needs one line. */
  protected readonly small = computed(() => ['Hold', 'Ended'].includes(this.call().state));
  protected readonly offered = computed(() => callTools(this.call(), this.others(), !!this.media));
  /**
   * The same test as in callTools; with several open calls the first one is taken.
   */
  private readonly partner = computed(() =>
    this.others().find((other) => other !== this.call() && other.status === 'Open'),
  );

  protected answer(type: MediaStreamType): void {
    void this.actions.run(() => this.control.accept(this.call(), reason, type));
  }

  protected resume(): void {
    void this.actions.run(() => this.control.unhold(this.call()));
  }

  protected press(key: string): void {
    void this.actions.run(() => this.control.sendDtmf(this.call(), key));
  }

  protected forward(event: Event, number: string): void {
    // Keeps the browser from its own handling, such as submitting a form and loading the page
    // anew.
    event.preventDefault();
    if (number.trim()) void this.actions.run(() => this.control.forwardCall(this.call(), { number }));
  }

  private toggle(extra: 'keypad' | 'forward'): void {
    // One signal serves both, so opening one panel closes the other: with 'keypad' open, 'forward'
    // replaces it, and a second 'forward' gives undefined.
    this.extra.update((open) => (open === extra ? undefined : extra));
  }

  private toggleCamera(): Promise<boolean> {
    const call = this.call();
    // Switching off goes through unhold with the streams that shall remain: no camera, the screen
    // as it was.
    return call.sendingVideo
      ? this.control.unhold(call, mediaStreamType(false, call.sharingScreen))
      : this.control.enableCamera(call);
  }

  private toggleScreen(): Promise<boolean> {
    const call = this.call();
    // The mirror image of the camera, which here stays as it was.
    return call.sharingScreen
      ? this.control.unhold(call, mediaStreamType(call.sendingVideo, false))
      : this.control.enableScreenSharing(call);
  }

  private toggleRecording(): Promise<boolean> {
    const call = this.call();
    return call.callActionInfo.recording ? this.control.recordStop(call) : this.control.recordStart(call);
  }
}

interface Tool {
  readonly icon: string;
  readonly pressedIcon: string;
  readonly run: () => unknown;
}

/**
 * A const below the class is enough, as it is first called when a card is created. Without a
 * pressedIcon both icons are the same.
 */
const tool = (icon: string, run: () => unknown, pressedIcon = icon): Tool => ({ icon, pressedIcon, run });
