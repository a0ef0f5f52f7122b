/*
 * Brings the subject, the dial buttons, the devices and the edit state of one card together. The
 * target feeds injectSubject, whose lines are the choices for the number to call; a choice by the
 * user goes before what the card was opened for. Opening the card and choosing a number both start
 * one-click dialling, which calls through the dial buttons. The presence shown is held still while
 * the user aims at a button.
 */
import { CdkMenuTrigger } from '@angular/cdk/menu';
import {
  afterNextRender,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { liftToDial } from '#features/calls/shared/lift-to-dial';
import { TranslateService } from '#foundation/contract/texts';
import { RightsService } from '#ui/frame/contract/rights';
import { injectAim } from '#ui/widgets/aim';
import { AvatarPictureComponent } from '#ui/widgets/avatar';
import { KeyListDirective } from '#ui/widgets/key-list';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { VcardPhoneNumber } from '../contract/dial-card';
import { PersonPresence, type RoutePresence } from '../contract/presence';
import { PickupCallComponent } from '../list/pickup-call.component';
import { DialButtonsComponent } from '../shared/dial-buttons.component';
import { OpenPersonService } from '../shared/open-person';
import { phoneSignOf, presenceSignOf, routeSignOf } from '../shared/presence-sign';
import { describePresence, describeRedirection } from '../shared/presence-text';
import { type ContactLine, isSameValue } from './card-lines';
import { injectSubject } from './card-subject';
import { ContactLineComponent } from './contact-line.component';
import { DialCardMenuComponent } from './dial-card-menu.component';
import { DialDevicesComponent } from './dial-devices.component';
import { EditEntryComponent } from './edit-entry.component';
import { injectOneClickDial } from './one-click-dial';
import { RoutePanelComponent } from './route-panel.component';

/**
 * Maps a sign to the class that colours the icon of a line. A sign that is not listed gives
 * undefined, and the line then falls back to its muted look.
 */
const phoneTones: Readonly<Record<string, string>> = {
  online: 'tone-success',
  ringing: 'tone-warning',
  phone: 'tone-danger',
  dnd: 'tone-danger',
  busy: 'tone-danger',
};

/**
 * What the held presence depends on. The target is part of it so that a change of subject can be
 * told from news about the same one.
 */
interface Shown {
  readonly target: VcardPhoneNumber;
  readonly now?: PersonPresence | RoutePresence;
  readonly aiming: boolean;
}

/** Who somebody is, and every way to reach them. */
@Component({
  selector: 'dial-card',
  imports: [
    AvatarPictureComponent,
    DialDevicesComponent,
    CdkMenuTrigger,
    ContactLineComponent,
    DialButtonsComponent,
    DialCardMenuComponent,
    EditEntryComponent,
    KeyListDirective,
    PickupCallComponent,
    RoutePanelComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  templateUrl: './dial-card-view.component.html',
  styleUrl: './dial-card-view.component.css',
})
export class DialCardViewComponent {
  readonly target = input.required<VcardPhoneNumber>();
  /** The user goes on elsewhere. */
  readonly done = output();
  /** From the user's list; where the card is a part of something else, it stays. */
  readonly removed = output();
  readonly resized = output();

  private readonly texts = inject(TranslateService);
  private readonly opening = inject(OpenPersonService);

  /**
   * Has to stand below target: fields are initialised in order, and this one takes the signal
   * itself.
   */
  protected readonly subject = injectSubject(this.target);
  /**
   * Undefined until the view has been rendered, hence the ?. wherever it is used.
   */
  private readonly buttons = viewChild(DialButtonsComponent);
  protected readonly devices = viewChild(DialDevicesComponent);
  /** Not any more once the user talks, nor by itself after that. */
  protected readonly testing = linkedSignal({
    source: () => this.devices()?.canTest(),
    computation: () => false,
  });

  /**
   * A line goes before a person, unlike in the presence below.
   */
  protected readonly sign = computed(() => {
    const route = this.subject.route();
    return route ? routeSignOf(route) : presenceSignOf(this.subject.person());
  });
  protected readonly icon = computed(() => {
    const { companyId, contactId, jid, route, routeId, vcard } = this.subject;
    // Until the route has arrived, a line has the plain route icon.
    if (routeId()) return route()?.isOfGroup ? 'headset' : 'route';
    if (companyId()) return 'company';
    // Undefined for a contact or chat address, so the phone icon is left for a number about which
    // nothing else is known.
    return vcard() || contactId() || jid() ? undefined : 'phone';
  });
  private readonly aim = injectAim();
  /** As it was when somebody began to aim at a button: a line more above would move all of them. */
  protected readonly presence = linkedSignal<Shown, Shown['now']>({
    source: () => ({
      target: this.target(),
      now: this.subject.person() ?? this.subject.route(),
      aiming: !!this.aim(),
    }),
    // The last value stays only while the user aims, the target is the same object and there was a
    // value. If presence A is shown and B arrives during aiming, A remains; once aiming ends, B
    // appears. Another target takes its own presence at once.
    computation: ({ target, now, aiming }, last) =>
      (aiming && last?.source.target === target && last.value) || now,
  });
  /**
   * Only a person's presence has a text; a route leaves it empty.
   */
  protected readonly status = computed(() => {
    const presence = this.presence();
    return presence instanceof PersonPresence ? describePresence(presence, this.texts) : '';
  });

  /** What the user has chosen; until then, what the card was opened for. */
  private readonly chosen = signal<string | undefined>(undefined);
  protected readonly number = computed(() => {
    const numbers = this.subject.lines().filter(({ type }) => type === 'PhoneNumber');
    const wanted =
      this.chosen() ?? this.target().phoneNumber ?? this.target().options?.targetNumberMatch ?? '';
    const line = numbers.find(({ value }) => this.subject.isSameNumber(value, wanted)) ?? numbers[0];
    // Without any phone line, the target's own number is left, which may be undefined.
    return line?.value ?? this.target().phoneNumber;
  });
  /**
   * Compares exactly, and with the user's choice only, so it stays undefined until something has
   * been chosen.
   */
  protected readonly chosenLine = computed(() =>
    this.subject.lines().find(({ value }) => value === this.chosen()),
  );
  /**
   * The buttons are looked up at the time of the call, since they do not exist yet when this field
   * is set.
   */
  protected readonly oneClick = injectOneClickDial(() => this.buttons()?.call('Audio'));

  /** The entry of the presence list behind the card. */
  protected readonly entry = computed(() => {
    const { person, route } = this.subject;
    if (route()?.routeBuddy?.visible) return route();
    return person()?.contact?.visible ? person() : undefined;
  });
  /**
   * Undefined while nothing is being edited or removed.
   */
  protected readonly editing = signal<'edit' | 'remove' | undefined>(undefined);
  protected readonly isMe = computed(() => this.opening.isMe(this.target()));

  /**
   * Read once when the card is created, not followed afterwards.
   */
  private readonly mayChat = inject(RightsService).hasRight('XmppSend');
  /** Somebody without a login has no chat, either. */
  protected readonly canWrite = computed(() => this.mayChat && !!this.subject.jid() && !this.isMe());

  constructor() {
    // Gets the signal and not its value, so a later choice can be followed.
    liftToDial(this.number);
    // Its content comes bit by bit.
    effect(() => {
      // Read only to be tracked. Without this line the effect would not run again when the lines
      // change.
      this.subject.lines();
      this.resized.emit();
    });
    // The buttons that call have to be there.
    afterNextRender(() => {
      const { phoneNumber, options } = this.target();
      // The option is worded as a refusal, so it is turned round; without options, one-click
      // dialling is allowed.
      this.oneClick.start(phoneNumber, !options?.noOneClickDial);
    });
  }

  /** On the button that calls. */
  focus(): void {
    this.buttons()?.focus();
  }

  /** Only the company's own telephones tell what they are doing. */
  protected toneOf({ value }: ContactLine): string | undefined {
    // The line is checked first, by its internal number and all its others. A person counts by the
    // internal number only, so a mobile number of theirs gets no tone.
    const [person, route] = [this.subject.person(), this.subject.route()];
    const isOneOf = (numbers: readonly string[]) => numbers.some((number) => isSameValue(number, value));
    if (route && isOneOf([route.internalNumber, ...route.numbers]))
      return phoneTones[routeSignOf(route) ?? ''];
    return person && isOneOf([person.internalNumber]) ? phoneTones[phoneSignOf(person)] : undefined;
  }

  /** Who takes the calls, unless the card says so above. */
  protected redirectionOf({ value }: ContactLine): string {
    const person = this.subject.person();
    // Concerns just the person's internal number; the text is dropped if the status above already
    // says the same.
    const text =
      person && isSameValue(person.internalNumber, value) && describeRedirection(person, this.texts);
    return text && text !== this.status() ? text : '';
  }

  protected choose(number: string): void {
    // The choice is stored before one-click dialling starts, and the target can forbid that just
    // as it can on opening.
    this.chosen.set(number);
    this.oneClick.start(number, !this.target().options?.noOneClickDial);
  }

  protected openTimeline(): void {
    const { person, jid, personId } = this.subject;
    // The presence is preferred if it has arrived; otherwise the ids have to be enough.
    void this.opening.openPerson(person() ?? { jid: jid(), personId: personId() });
    this.done.emit();
  }
}
