import { CdkDrag, type CdkDragDrop, CdkDropList } from '@angular/cdk/drag-drop';
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import {
  getDialTargetKind,
  type QuickDial,
  type QuickDialKeys,
  QuickdialService,
} from '#features/calls/contract/quick-dial';
import { injectNamesById, type Reference } from '#features/calls/shared/names-by-id';
import { popupForDialCard, type VcardPhoneNumber } from '#features/people/contract/dial-card';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { RouteStatusIndicatorComponent } from '#features/people/shared/route-status.component';
import { popupForQuickDial } from '#features/settings/contract/apps';
import { UnifiedSettingsService } from '#features/settings/contract/settings-app';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { NotificationService } from '#ui/frame/contract/notifications';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { asLabel } from '#ui/frame/shared/hotkey-label';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { filterQuickDials, moveKey, placeOf, type QuickDialFilter } from './filter';
import { QuickDialStore } from './quick-dial-store';

const log = getLogger('QuickDialList');

const icons = {
  DialTargetNumber: 'phone',
  DialContact: 'person',
  DialRoute: 'route',
  TeamBooking: 'team',
  Forward: 'forward',
  SilentEmergencyCall: 'bell',
} as const;

const targetsOf = (key: QuickDial): readonly Reference[] => [
  { type: 'Contact', id: key.contactId },
  { type: 'Route', id: key.routeId },
  { type: 'Team', id: key.teamBookingTeamId },
  { type: 'Device', id: key.teamBookingDeviceId },
];

/** The user's shortcuts: one press calls, forwards, books into a team or calls for help. */
@Component({
  selector: 'quick-dial',
  imports: [
    CdkDrag,
    CdkDropList,
    KeyListDirective,
    KeyListItemDirective,
    AvatarComponent,
    PopupAnchorDirective,
    RouteStatusIndicatorComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  host: { '[attr.aria-busy]': 'store().saving()' },
  templateUrl: './quick-dial.component.html',
  styles: `
    .row { cursor: default; }
    .hint { padding-inline: var(--space-2); }
    kbd { font-size: var(--text-caption); }
  `,
})
export class QuickDialComponent {
  readonly filter = input<QuickDialFilter>({});
  /** Those of somebody else, which can be changed but not used. */
  readonly others = input<QuickDialKeys>();
  /** A key names the target of a call that is forwarded, in place of doing what it is for. */
  readonly inCallForward = input(false, { transform: booleanAttribute });
  /** The keys can be moved and deleted. */
  readonly showEditControls = input(false, { transform: booleanAttribute });

  /** Where keys are used, new ones can be made. */
  readonly withTools = input(false, { transform: booleanAttribute });
  protected readonly create = popupForQuickDial({});

  /** Each key can forward the call at once. */
  readonly forwards = input(false);

  readonly onQuickDialClick = output<string>();
  readonly onForward = output<string>();

  private readonly texts = inject(TranslateService);
  private readonly notifications = inject(NotificationService);
  private readonly own = inject(QuickDialStore);
  protected readonly store = computed(() => this.others() ?? this.own);
  private readonly service = inject(QuickdialService);
  protected readonly settings = inject(UnifiedSettingsService);
  protected readonly keys = computed(() => {
    const keys = filterQuickDials(this.store().keys(), this.filter());
    return this.inCallForward() ? keys.filter((key) => leadsToNumber(key)) : keys;
  });

  protected readonly rows = computed(() =>
    this.keys().map((key) => {
      const kind = getDialTargetKind(key);
      const edit = popupForQuickDial({ entry: key, others: this.others() });
      const icon = `icon-${icons[kind ?? 'DialTargetNumber']}`;
      const shortcut = asLabel(key.keycode, this.texts);
      return { key, kind, icon, shortcut, detail: this.detailOf(key), card: this.cardOf(key), edit };
    }),
  );

  private readonly displays = inject(EntityDisplayService);
  private readonly nameOf = injectNamesById(() => this.keys().flatMap(targetsOf));

  /** Where a key leads, which its name need not say. */
  private detailOf(key: QuickDial): string {
    const details = [
      key.targetNumber || key.forwardCallToTargetNumber || key.silentEmergencyCallTargetNumber,
      ...targetsOf(key).map(this.nameOf),
    ];
    return details.filter((detail) => detail && detail !== key.displayName).join(', ');
  }

  /** Those that dial show whom they call first; all others act at once. */
  protected async press(key: QuickDial): Promise<void> {
    if (this.others()) return;
    if (!this.inCallForward()) {
      if (!this.cardOf(key)) await this.service.triggerQuickdial(key);
      return;
    }
    const number = await this.targetOf(key);
    if (number) this.onQuickDialClick.emit(number);
  }

  protected async forward(key: QuickDial): Promise<void> {
    const number = await this.targetOf(key);
    if (number) this.onForward.emit(number);
  }

  private async targetOf(key: QuickDial): Promise<string | undefined> {
    return key.forwardCallToTargetNumber?.trim() || this.numberOf(key);
  }

  protected async drop({ previousIndex, currentIndex }: CdkDragDrop<unknown>): Promise<void> {
    const shown = this.keys();
    await this.store().save((keys) => moveKey(keys, shown, previousIndex, currentIndex));
  }

  protected async remove(key: QuickDial): Promise<void> {
    const place = placeOf(this.store().keys(), key);
    const isGone = await this.store().save((keys) => keys.filter((_, index) => index !== placeOf(keys, key)));
    // A form takes its changes back by itself.
    if (!isGone || this.others()) return;
    const restore = () => this.own.save((keys) => keys.toSpliced(place, 0, key));
    this.notifications.publishInfo(
      [{ key: 'settings.quickDial.deleted', args: key.displayName }],
      [{ messageKey: 'generic.undo', run: () => void restore() }],
    );
  }

  private cardOf(key: QuickDial): PopupSettings | undefined {
    const dials = ['DialTargetNumber', 'DialContact', 'DialRoute'].includes(getDialTargetKind(key) ?? '');
    if (!dials || this.inCallForward() || this.others()) return undefined;
    return { info: () => this.describe(key) };
  }

  private async describe(key: QuickDial) {
    const isCompany = this.displays.get('Contact', key.contactId)?.type === 'Company';
    const card: VcardPhoneNumber = {
      phoneNumber: await this.numberOf(key),
      [isCompany ? 'companyId' : 'personId']: key.contactId,
      routeId: key.routeId,
      options: { additionalInfo: key.displayName, autoFocus: 'DialoutButton', noOneClickDial: true },
    };
    return popupForDialCard(() => card).info();
  }

  private async numberOf(key: QuickDial): Promise<string | undefined> {
    try {
      return await this.service.getNumberForQuickdial(key);
    } catch (error) {
      log.reason('Finding the number of a key', error)();
      return undefined;
    }
  }
}

const leadsToNumber = (key: QuickDial) =>
  ['DialTargetNumber', 'DialContact', 'DialRoute', 'Forward'].includes(getDialTargetKind(key) ?? '');
