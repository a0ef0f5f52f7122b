import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import {
  Component,
  computed,
  effect,
  inject,
  input,
  type OnInit,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { getLogger } from '../../../foundation/contract/logging';
import { isSpecialNumber } from '../../../foundation/contract/phone-numbers';
import { TranslateService } from '../../../foundation/contract/texts';
import { contactApp } from '../../admin-organisation/contract/apps';
import { partyName } from '../../call-screens/shared/call-state';
import { CallInitiationHelper } from '../../calls/contract/call-initiation';
import { type Call, otherParty } from '../../calls/contract/call-model';
import { CallControlService } from '../../calls/contract/calls';
import { getNumberContext } from '../../calls/contract/number-context';
import { type QuickDial, QuickdialService } from '../../calls/contract/quick-dial';
import { liftToDial } from '../../calls/shared/lift-to-dial';
import { ChatService } from '../../chat/contract/chat';
import { ListDetailSettings } from '../../forms/contract/list-details';
import { NotificationService } from '../../notifications/contract/notifications';
import { quickDialEditorApp } from '../../settings/contract/apps';
import { VoipSettingsInfoService } from '../../settings/contract/voip-settings';
import { LayoutManager } from '../../shell/contract/layout';
import { RightsService } from '../../shell/contract/rights';
import { dataEventToSignal } from '../../shell/contract/signals';
import { TypeRegistryService } from '../../shell/contract/type-registry';
import { TimelineOpenService } from '../../timeline/contract/open';
import { AvatarComponent } from '../../widgets/avatar';
import { KeyListDirective } from '../../widgets/key-list';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';
import { addToContactApp } from '../contract/apps';
import type { VcardPhoneNumber } from '../contract/dial-card';
import { EntityDisplayService } from '../contract/entity-display';
import { OpenPersonService } from '../shared/open-person';
import { PickupCallComponent } from '../shared/pickup-call.component';
import { phoneSignOf, presenceSignOf, routeSignOf } from '../shared/presence-sign';
import { describePresence } from '../shared/presence-text';
import { type ContactLine, isSameValue } from './card-lines';
import { injectSubject } from './card-subject';
import { ContactLineComponent } from './contact-line.component';
import { DialButtonsComponent } from './dial-buttons.component';
import { DialDevicesComponent } from './dial-devices.component';
import { EditEntryComponent } from './edit-entry.component';
import { injectOneClickDial } from './one-click-dial';
import { quickDialTargetOf } from './quick-dial-target';
import { RoutePanelComponent } from './route-panel.component';

const log = getLogger('DialCard');

const phoneTones: Readonly<Record<string, string>> = {
  online: 'tone-success',
  ringing: 'tone-warning',
  phone: 'tone-danger',
  dnd: 'tone-danger',
  busy: 'tone-danger',
};

/** Any of them lets the user change contacts. */
const contactRights = [
  'AdminSalesTeamCompanys',
  'AdminSalesRefCompanys',
  'WriteOwnCompany',
  'AdminOwnAddressBooks',
] as const;

/** Who somebody is, and every way to reach them. */
@Component({
  selector: 'dial-card',
  imports: [
    AvatarComponent,
    DialDevicesComponent,
    CdkMenu,
    CdkMenuItem,
    CdkMenuTrigger,
    ContactLineComponent,
    DialButtonsComponent,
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
export class DialCardViewComponent implements OnInit {
  readonly target = input.required<VcardPhoneNumber>();
  /** The user goes on elsewhere. */
  readonly done = output();
  readonly resized = output();

  private readonly layout = inject(LayoutManager);
  private readonly texts = inject(TranslateService);
  private readonly timelines = inject(TimelineOpenService, { optional: true });
  private readonly registry = inject(TypeRegistryService);
  private readonly opening = inject(OpenPersonService);
  private readonly rights = inject(RightsService);
  private readonly chat = inject(ChatService);
  private readonly notifications = inject(NotificationService);
  private readonly displays = inject(EntityDisplayService);

  protected readonly subject = injectSubject(this.target);
  private readonly buttons = viewChild(DialButtonsComponent);
  protected readonly devices = viewChild(DialDevicesComponent);
  protected readonly testing = signal(false);

  protected readonly sign = computed(() => {
    const route = this.subject.route();
    return route ? routeSignOf(route) : presenceSignOf(this.subject.person());
  });
  protected readonly icon = computed(() => {
    const { companyId, contactId, jid, routeId, vcard } = this.subject;
    if (routeId()) return 'route';
    if (companyId()) return 'company';
    return vcard() || contactId() || jid() ? undefined : 'phone';
  });
  protected readonly status = computed(() => {
    const person = this.subject.person();
    return person && describePresence(person, this.texts);
  });

  /** What the user has chosen; until then, what the card was opened for. */
  private readonly chosen = signal<string | undefined>(undefined);
  protected readonly number = computed(() => {
    const numbers = this.subject.lines().filter(({ type }) => type === 'PhoneNumber');
    const wanted =
      this.chosen() ?? this.target().phoneNumber ?? this.target().options?.targetNumberMatch ?? '';
    const line = numbers.find(({ value }) => isSameValue(value, wanted)) ?? numbers[0];
    return line?.value ?? this.target().phoneNumber;
  });
  protected readonly oneClick = injectOneClickDial(() => this.buttons()?.call('Audio'));

  /** The entry of the presence list behind the card. */
  protected readonly entry = computed(() => {
    const { person, route } = this.subject;
    if (route()?.routeBuddy?.visible) return route();
    return person()?.contact?.visible ? person() : undefined;
  });
  protected readonly editing = signal<'edit' | 'remove' | undefined>(undefined);
  protected readonly canInvite = computed(
    () => !!this.subject.jid() && !this.entry() && !this.isMe() && this.rights.hasRight('XmppSend'),
  );
  protected readonly isMe = computed(() => this.opening.isMe(this.target()));

  constructor() {
    liftToDial(this.number);
    // Its content comes bit by bit.
    effect(() => {
      this.subject.lines();
      this.editing();
      this.testing();
      this.resized.emit();
    });
  }

  ngOnInit(): void {
    const { phoneNumber, options } = this.target();
    this.oneClick.start(phoneNumber, !options?.noOneClickDial);
  }

  /** Only the company's own telephones tell what they are doing. */
  protected toneOf({ value }: ContactLine): string | undefined {
    const [person, route] = [this.subject.person(), this.subject.route()];
    const isOneOf = (numbers: readonly string[]) => numbers.some((number) => isSameValue(number, value));
    if (route && isOneOf([route.internalNumber, ...route.numbers]))
      return phoneTones[routeSignOf(route) ?? ''];
    return person && isOneOf([person.internalNumber]) ? phoneTones[phoneSignOf(person)] : undefined;
  }

  protected choose(number: string): void {
    this.chosen.set(number);
    this.oneClick.start(number, !this.target().options?.noOneClickDial);
  }

  protected async invite(): Promise<void> {
    const jid = this.subject.jid() ?? '';
    try {
      await this.chat.sendSubscriptionEvent(jid, 'SubscribeRequest');
      this.done.emit();
    } catch (error) {
      log.reason(`Send chat invite to ${jid}`, error)();
      this.notifications.publishError(error, {
        key: 'app.presence.invite.failed',
        args: this.subject.name(),
      });
    }
  }

  protected readonly newContacts = this.registry.getAppType(contactApp.name)
    ? (['Person', 'Company'] as const)
    : [];
  /** For numbers that belong to nobody yet. */
  protected readonly canAddToContact = computed(() => {
    const { contactId, jid, routeId } = this.subject;
    const { phoneNumber } = this.target();
    if (!phoneNumber || jid() || routeId() || contactId() || isSpecialNumber(phoneNumber)) return false;
    return contactRights.some((right) => this.rights.hasRight(right));
  });

  private readonly control = inject(CallControlService);
  private readonly initiation = inject(CallInitiationHelper);
  private readonly calls = dataEventToSignal(this.control.ownActiveCalls);
  /** Running calls that could go on here, each with the name of who is in it. */
  protected readonly forwardable = computed(() =>
    (this.calls()?.calls ?? [])
      .filter(({ callActionInfo }) => callActionInfo.canForward && !!this.number() && !this.isMe())
      .map((call) => ({ call, name: partyName(otherParty(call)) })),
  );

  protected async forward(call: Call): Promise<void> {
    const number = this.number();
    if (!number || this.initiation.waiting.value) return;
    const release = this.initiation.waiting.start('forward');
    const { actionOnBusy: onBusy, forwardBackOnIdleMsec: idle = 0 } =
      this.control.callForwardSettings.value ?? {};
    try {
      const done = await this.control.forwardCall(call, { number }, { onBusy, back: idle > 0 });
      if (!done) throw new Error('The server does not forward this call');
    } catch (error) {
      this.notifications.publishError(error, { key: 'call.forward.failed', args: number });
    } finally {
      release();
      this.done.emit();
    }
  }

  private readonly quickDials = dataEventToSignal(inject(QuickdialService).quickdials);
  private readonly telephony = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  protected readonly newQuickDial = computed(() => {
    if (this.isMe()) return undefined;
    const { personId, routeId } = this.target();
    const chosen = this.subject.lines().find(({ value }) => value === this.chosen());
    const subject = { routeId, personId, chosen, number: this.number() };
    return quickDialTargetOf(subject, this.quickDials() ?? [], getNumberContext(this.telephony()));
  });

  protected createQuickDial(target: Partial<QuickDial>): void {
    const entry = { ...target, displayName: this.subject.name() };
    void this.layout.openPopup(undefined, 'newQuickDial', quickDialEditorApp, { entry, isNew: true });
    this.done.emit();
  }

  protected addToContact(): void {
    const { phoneNumber = '' } = this.target();
    void this.layout.openPopup(undefined, `addToContact-${phoneNumber}`, addToContactApp, { phoneNumber });
    this.done.emit();
  }

  protected createContact(listType: 'Person' | 'Company'): void {
    const { phoneNumber: numberToAssign = '' } = this.target();
    void this.layout.openPopup(undefined, `new${listType}-${numberToAssign}`, contactApp, {
      listDetailSettings: ListDetailSettings.create(listType),
      filter: { listType, numberToAssign },
    });
    this.done.emit();
  }

  protected openTimeline(): void {
    const { jid, personId } = this.subject.person() ?? this.target();
    void this.opening.openPerson({ jid, personId });
    this.done.emit();
  }

  protected openCallHistory(): void {
    const { contactId, routeId } = this.subject;
    if (contactId()) void this.timelines?.openCallsForContact(contactId());
    else if (routeId()) void this.timelines?.openCallsForRouteId(routeId());
    else void this.timelines?.openCallsTimeline(this.number());
    this.done.emit();
  }

  /** Where somebody's data can be read, if this window has a screen for it. */
  protected readonly details = computed(() => {
    const routeId = this.subject.routeId();
    const id = routeId || this.subject.contactId();
    const type = routeId ? 'Route' : 'Contact';
    const isHidden = this.displays.get(type, id)?.rights === 'None';
    const open = id && !isHidden ? this.registry.getEntity(type)?.details : undefined;
    return open && { name: `${type}Details`, id, open };
  });

  protected openDetails(): void {
    const details = this.details();
    if (!details) return;
    const { type, settings } = details.open({ selectedIds: [details.id], selectMode: 'View' });
    void this.layout.openApp('Center', `${details.name}-${details.id}`, type, settings);
    this.done.emit();
  }
}
