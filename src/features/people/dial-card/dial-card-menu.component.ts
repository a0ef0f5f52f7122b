/*
 * Works out what can be offered for the subject of a dial card, and carries it out. Computed
 * signals decide on invitation, callback, forwarding, quick dial, new contacts and details, from
 * the subject, the user's rights and the running calls. The methods then act on the same data.
 * Those that wait for the server emit done first and pass the work to the shared request helper,
 * so they must read what they need from the inputs beforehand.
 */
import { CdkMenu, CdkMenuItem } from '@angular/cdk/menu';
import { Component, computed, inject, input, output } from '@angular/core';
import { contactApp } from '#features/admin-organisation/contract/apps';
import { partyName } from '#features/call-screens/shared/call-state';
import { CallWhenOnlineRegisterHelper } from '#features/call-screens/shared/callbacks';
import { CallInitiationHelper } from '#features/calls/contract/call-initiation';
import { type Call, otherParty, type ParticipantDisplay } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { type QuickDial, QuickdialService } from '#features/calls/contract/quick-dial';
import { ChatService } from '#features/chat/contract/chat';
import { acceptContact } from '#features/chat/shared/accept-contact';
import { quickDialEditorApp } from '#features/settings/contract/apps';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { RejectionReason } from '#foundation/contract/errors';
import { ListDetailSettings } from '#ui/forms/contract/list-details';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { LayoutManager } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { injectRequest } from '#ui/frame/shared/request';
import { keepAsOpened } from '#ui/widgets/kept-menu';
import { TranslatePipe } from '#ui/widgets/translate';
import { injectAddToContact } from '../add-to-contact/offer';
import type { VcardPhoneNumber } from '../contract/dial-card';
import type { ContactLine } from './card-lines';
import type { KnownSubject } from './card-subject';
import { quickDialTargetOf } from './quick-dial-target';

/** What can be done with somebody besides calling and writing. The menu is gone before the server has answered. */
@Component({
  selector: 'dial-card-menu',
  imports: [CdkMenu, CdkMenuItem, TranslatePipe],
  templateUrl: './dial-card-menu.component.html',
})
export class DialCardMenuComponent {
  /**
   * What the card was opened with; subject holds what has been found out about it since.
   */
  readonly target = input.required<VcardPhoneNumber>();
  /**
   * An input whose value consists of signals, so reading takes two calls, as in subject().jid().
   */
  readonly subject = input.required<KnownSubject>();
  /** That the card calls. */
  readonly number = input.required<string | undefined>();
  /** The line of the number that the user has chosen. */
  readonly chosen = input<ContactLine>();
  /**
   * Rules out the invitation, the callback, forwarding and a new quick dial.
   */
  readonly isMe = input(false);
  /** It stands in the presence list. */
  readonly hasEntry = input(false);
  /** Whether the sound is being tested, where it can be. */
  readonly testing = input<boolean>();
  readonly test = output();
  readonly edit = output<'edit' | 'remove'>();
  /** The user goes on elsewhere. */
  readonly done = output();

  private readonly layout = inject(LayoutManager);
  /**
   * Null where no timeline is provided; the call history then opens nothing.
   */
  private readonly timelines = inject(TimelineOpenService, { optional: true });
  private readonly registry = inject(TypeRegistryService);
  private readonly rights = inject(RightsService);
  private readonly chat = inject(ChatService);
  private readonly request = injectRequest();
  private readonly displays = inject(EntityDisplayService);

  /**
   * Needs a chat address, and somebody who is neither in the list already nor the user.
   */
  protected readonly canInvite = computed(
    () => !!this.subject().jid() && !this.hasEntry() && !this.isMe() && this.rights.hasRight('XmppSend'),
  );

  constructor() {
    // Passed as a function, because a required input has no value yet while the constructor runs.
    keepAsOpened(() => this.subject().isKnown());
  }

  protected async sendChatInvite(): Promise<void> {
    // Taken out before done is emitted, so the request works with the values of the moment of the
    // click.
    const { jid, name, person } = this.subject();
    const [address = '', args] = [jid(), name()];
    // Whoever has asked first gets an answer, too.
    const isAnswer = person()?.contact?.pendingIn;
    this.done.emit();
    // An incoming request is accepted; otherwise a request of one's own goes out.
    await this.request.run(
      () =>
        isAnswer
          ? acceptContact(this.chat, address)
          : this.chat.sendSubscriptionEvent(address, 'SubscribeRequest'),
      { key: 'app.presence.invite.failed', args },
    );
  }

  private readonly whenFree = inject(CallWhenOnlineRegisterHelper);
  /**
   * An unknown person or phone status counts as free, so the offer appears only for a status that
   * is known and not Online. Testing isFree first also makes sure that there is a person whose
   * number can be asked about.
   */
  protected readonly canCallWhenFree = computed(() => {
    const person = this.subject().person();
    const isFree = !person || ['Online', 'Unknown'].includes(person.simplePhoneStatus);
    return !isFree && !this.isMe() && this.whenFree.canAskFor(person.internalNumber);
  });

  protected async callWhenFree(): Promise<void> {
    // Read before done, like the values for the invitation.
    const number = this.subject().person()?.internalNumber;
    this.done.emit();
    await this.request.run(async () => {
      // A refusal comes back as a value and not as an error. Throwing turns it into a failure of
      // the request.
      if (!(await this.whenFree.askFor(number)))
        throw RejectionReason.internal('The server does not call back');
    }, 'callCard.whenFree.failed');
  }

  /**
   * Empty if the app for contacts is not registered; looked up once, when the menu is created.
   */
  protected readonly newContacts = this.registry.getAppType(contactApp.name)
    ? (['Person', 'Company'] as const)
    : [];
  private readonly adding = injectAddToContact();
  /** For numbers that belong to nobody yet. */
  protected readonly showAddToContact = computed(() => {
    const { contactId, jid, routeId } = this.subject();
    const { phoneNumber } = this.target();
    return !jid() && !routeId() && !contactId() && this.adding.canAddToContact(phoneNumber);
  });

  private readonly control = inject(CallControlService);
  private readonly initiation = inject(CallInitiationHelper);
  private readonly calls = dataEventToSignal(this.control.ownActiveCalls);
  /** Running calls that could go on here, each with the name of who is in it. */
  protected readonly forwardable = computed(() =>
    (this.calls()?.calls ?? [])
      .filter(({ callActionInfo }) => callActionInfo.canForward && !!this.number() && !this.isMe())
      .filter((call) => !this.isWith(otherParty(call)))
      .map((call) => ({ call, name: partyName(otherParty(call)) })),
  );

  /** Forwarding would call the same person again. */
  private isWith(party: ParticipantDisplay | undefined): boolean {
    // Compares by number and by person, since the other party may be on a different telephone than
    // the one chosen here.
    const { personId, isSameNumber } = this.subject();
    // A party can have either number, both or none; without any, only the person can match.
    const numbers = [party?.externalNumber, party?.internalNumber].filter((number) => number !== undefined);
    const isSame = numbers.some((number) => isSameNumber(number, this.number() ?? ''));
    // The test for an id keeps 0, which means "no person", from matching another 0.
    return isSame || (!!personId() && party?.displayPersonId === personId());
  }

  protected async forward(call: Call): Promise<void> {
    const number = this.number();
    // Without a number, or while another call is being started, nothing happens and done is not
    // emitted either.
    if (!number || this.initiation.waiting.value) return;
    this.done.emit();
    const release = this.initiation.waiting.start('forward');
    // Missing settings leave onBusy undefined and idle at 0.
    const { actionOnBusy: onBusy, forwardBackOnIdleMsec: idle = 0 } =
      this.control.callForwardSettings.value ?? {};
    await this.request.run(
      async () => {
        // Only whether a time is set matters for back, not how long it is: 5000 gives true, 0
        // gives false.
        const done = await this.control.forwardCall(call, { number }, { onBusy, back: idle > 0 });
        // As with the callback, a plain "no" has to become an error to count as a failure.
        if (!done) throw RejectionReason.internal('The server does not forward this call');
      },
      { key: 'call.forward.failed', args: number },
    );
    release();
  }

  private readonly quickDials = dataEventToSignal(inject(QuickdialService).quickdials);
  /**
   * Undefined means that there is no quick dial to create.
   */
  protected readonly newQuickDial = computed(() => {
    if (this.isMe()) return undefined;
    // These ids are the target's own, not the ones that the lookup added to the subject.
    const { personId, routeId } = this.target();
    const subject = { routeId, personId, chosen: this.chosen(), number: this.number() };
    // Until the quick dials have arrived, the list counts as empty.
    return quickDialTargetOf(subject, this.quickDials() ?? [], this.subject().numberContext());
  });

  protected createQuickDial(target: Partial<QuickDial>): void {
    // The name comes after the spread, so it replaces a displayName that the target may carry.
    const entry = { ...target, displayName: this.subject().name() };
    void this.layout.openPopup(undefined, 'newQuickDial', quickDialEditorApp, { entry, isNew: true });
    this.done.emit();
  }

  protected addToContact(): void {
    this.adding.open(this.target().phoneNumber ?? '');
    this.done.emit();
  }

  protected createContact(listType: 'Person' | 'Company'): void {
    const { phoneNumber: numberToAssign = '' } = this.target();
    // The key holds type and number, as in "newPerson-201", so popups for different numbers have
    // different keys.
    void this.layout.openPopup(undefined, `new${listType}-${numberToAssign}`, contactApp, {
      listDetailSettings: ListDetailSettings.create(listType),
      filter: { listType, numberToAssign },
    });
    this.done.emit();
  }

  protected openCallHistory(): void {
    // A contact goes before a line, and a line before the bare number. With contactId 12 and
    // routeId 7 the calls of contact 12 are opened.
    const { contactId, routeId } = this.subject();
    if (contactId()) void this.timelines?.openCallsForContact(contactId());
    else if (routeId()) void this.timelines?.openCallsForRouteId(routeId());
    else void this.timelines?.openCallsTimeline(this.number());
    this.done.emit();
  }

  /** Where somebody's data can be read, if this window has a screen for it. */
  protected readonly details = computed(() => {
    // Here the line goes first, the other way round than in the call history: with the same two
    // ids, the details are those of route 7.
    const routeId = this.subject().routeId();
    const id = routeId || this.subject().contactId();
    const type = routeId ? 'Route' : 'Contact';
    // Hidden only if the rights are known to be None; an entity without display data yet is still
    // offered.
    const isHidden = this.displays.get(type, id)?.rights === 'None';
    // Stays undefined for an id of 0, for a hidden entity and for a type without a registered
    // details screen.
    const open = id && !isHidden ? this.registry.getEntity(type)?.details : undefined;
    return open && { name: `${type}Details`, id, open };
  });

  protected openDetails(): void {
    // Taken once, so the check, the settings and the key all refer to the same entity.
    const details = this.details();
    if (!details) return;
    const { type, settings } = details.open({ selectedIds: [details.id], selectMode: 'View' });
    // Type and id make up the key, as in "RouteDetails-7".
    void this.layout.openApp('Center', `${details.name}-${details.id}`, type, settings);
    this.done.emit();
  }
}
