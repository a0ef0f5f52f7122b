import {
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { QuickDialKeySetting } from '#api/messages/users';
import { QuickDialStore } from '#features/call-screens/shared/quick-dial';
import {
  determineNextAvailableKeyCode,
  getDialTargetKind,
  noKeyCode,
  offeredKeyCodes,
  type QuickDial,
  type QuickdialMode,
} from '#features/calls/contract/quick-dial';
import { TranslateService } from '#foundation/contract/texts';
import type { ServerError } from '#ui/forms/contract/form-state';
import { EntitySearchComponent } from '#ui/forms/fields/entity-search.component';
import { updateErrorText } from '#ui/forms/fields/texts';
import { HotkeyService, parseHotkey } from '#ui/frame/contract/hotkeys';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { type AppHooks, AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { asLabel } from '#ui/frame/shared/hotkey-label';
import { PendingInput } from '#ui/widgets/pending-input';
import { TranslatePipe } from '#ui/widgets/translate';
import type { QuickDialEditorSettings } from '../contract/apps';
import { SavedSignComponent } from '../saved-sign.component';
import { NumberOrNameComponent } from '../shared/number-or-name.component';
import { type EntryErrors, entryFor, errorsOf, fieldsOf, type QuickDialField } from './entry';
import { quickDialTargets, type TargetOption } from './targets';

const kinds = Object.keys(fieldsOf) as QuickdialMode[];
const texts: readonly string[] = [
  'targetNumber',
  'forwardCallToTargetNumber',
  'silentEmergencyCallTargetNumber',
];
const optional: readonly string[] = ['teamBookingDeviceId', 'silentEmergencyCallActiveRouteId'];
const lookups: Partial<Record<QuickDialField, string>> = { contactId: 'Contact', routeId: 'Route' };
const asText = (key: Partial<QuickDial>) =>
  JSON.stringify(entryFor(getDialTargetKind(key) ?? 'DialTargetNumber', key));
/** Whoever looks after others knows more than their own lines, teams and devices. */
const lookupsForOthers: typeof lookups = {
  ...lookups,
  teamBookingTeamId: 'Team',
  teamBookingDeviceId: 'Device',
  silentEmergencyCallActiveRouteId: 'Route',
  silentEmergencyCallSoundFileId: 'SoundFile',
};
const noErrors: EntryErrors = { byField: new Map(), others: [] };

/** Makes or changes one quick dial key. */
@Component({
  selector: 'quick-dial-edit',
  imports: [EntitySearchComponent, NumberOrNameComponent, SavedSignComponent, TranslatePipe],
  templateUrl: './quick-dial-edit.component.html',
  styles: `
    :host { display: block; padding: 0 var(--space-4) var(--space-4); }
    .stack { --gap: var(--space-3); }
    .dialog-actions { align-items: center; }
  `,
})
export class QuickDialEditComponent implements AppHooks {
  private readonly app = inject<AppRef<QuickDialEditorSettings>>(AppRef);
  /** Several may be open, each with names for its own fields. */
  protected readonly id = `${this.app.appId}-`;
  protected readonly pending = inject(PendingInput);
  protected readonly others = this.app.appSettings().others;
  protected readonly store = this.others ?? inject(QuickDialStore);
  private readonly translations = inject(TranslateService);
  private readonly hotkeys = inject(HotkeyService);
  private readonly rights = inject(RightsService);
  private readonly registry = inject(TypeRegistryService);
  private readonly keys = this.store.keys;
  private readonly keyboard = inject(WindowKeyboard);
  private readonly name = viewChild<ElementRef<HTMLElement>>('name');

  private readonly given = this.app.appSettings().entry;
  protected readonly isNew = !this.given || !!this.app.appSettings().isNew;
  /** The key as the list has it. */
  private readonly stored = signal(this.isNew ? undefined : this.given);
  protected readonly typed = signal<Partial<QuickDial>>({ ...this.given });
  protected readonly kind = signal<QuickdialMode>(getDialTargetKind(this.given) ?? 'DialTargetNumber');
  protected readonly changed = signal(this.isNew && !!this.given);
  protected readonly sending = signal(false);
  protected readonly isSaved = signal(false);
  protected readonly errors = signal(noErrors);
  protected readonly targets = quickDialTargets(this.typed);

  protected readonly kinds = computed(() =>
    kinds.filter((kind) => kind === this.kind() || this.isOffered(kind)),
  );
  protected readonly fields = computed(() =>
    fieldsOf[this.kind()]
      .filter((name) => this.mayChoose(name))
      .map((name) => ({
        name,
        isText: texts.includes(name),
        isOptional: optional.includes(name),
        options: name in this.targets ? this.targets[name as 'routeId']() : [],
        lookup: this.lookupOf(name),
      })),
  );
  protected readonly keyCodes = computed(() => {
    const own = this.stored()?.keycode;
    const used = this.keys().map(({ keycode }) => keycode);
    const isFree = (code: string) => {
      const hotkey = parseHotkey(code);
      const isTaken = !!this.others || (hotkey && this.hotkeys.isRegistered(hotkey));
      return code === own || !used.includes(code) || !isTaken;
    };
    const unusual = own && own !== noKeyCode && !offeredKeyCodes.includes(own) ? [own] : [];
    return [...unusual, ...offeredKeyCodes.filter(isFree)].map((value) => ({
      value,
      label: asLabel(value, this.translations),
    }));
  });
  /** Until the user chooses one, the next that is free; whatever another device takes meanwhile is not. */
  protected readonly keyCode = computed(() => {
    const { keycode = this.isNew ? determineNextAvailableKeyCode(this.keys()) : noKeyCode } = this.typed();
    return this.keyCodes().some(({ value }) => value === keycode) ? keycode : noKeyCode;
  });
  /** The contact has lost the number that the key dials. */
  protected readonly isNumberGone = computed(() => {
    const [numbers, { contactNumberType: type }] = [this.targets.contactNumberType(), this.typed()];
    return (
      this.kind() === 'DialContact' &&
      !!type &&
      this.targets.knowsContact() &&
      !numbers.some(({ value }) => value === type)
    );
  });
  protected readonly complete = computed(() => {
    const entry = this.typed();
    const isSet = ({ name, isOptional }: { name: QuickDialField; isOptional: boolean }) =>
      isOptional || !!String(entry[name] ?? '').trim();
    return this.changed() && !!entry.displayName?.trim() && this.fields().every(isSet);
  });

  /** Tells that the numbers of the chosen contact are there. */
  private readonly awaitsNumbers = signal<(() => void) | undefined>(undefined);

  private readonly words = {
    say: (error: ServerError) => updateErrorText(this.translations, error),
    sayOf: (index: number, message: string) => {
      const name = this.keys()[index]?.displayName ?? '';
      return this.translations.getTranslation('error.quickdial.invalidConfig', [name, message]);
    },
  };

  constructor() {
    this.app.setTitle(
      this.isNew ? 'settings.quickDial.new' : 'settings.quickDial.edit',
      undefined,
      'icon-hotkey',
    );
    this.app.setLayoutingPreferences({
      sizes: [{ width: 380 }],
      // Above or below its button it would change sides with the number of its fields.
      preferPopupPlacement: ['LeftBelow', 'RightBelow', 'BottomLeftAligned', 'TopLeftAligned'],
    });
    effect(() => this.app.closeProhibited.set(this.changed()));
    const release = this.others?.waitFor?.(() => this.app.close());
    if (release) inject(DestroyRef).onDestroy(release);
    effect(() => {
      if (this.kind() === 'SilentEmergencyCall') void untracked(() => this.targets.readSounds());
    });
    // A contact with one number needs no further choice.
    effect(() => {
      const [done, [first]] = [this.awaitsNumbers(), this.targets.contactNumberType()];
      if (this.targets.readsContact()) return;
      const { contactNumberType } = untracked(this.typed);
      if (first && !contactNumberType)
        this.typed.update((typed) => ({ ...typed, contactNumberType: String(first.value) }));
      done?.();
    });
  }

  /** What is typed at once is the name: the keys above it are chosen already. */
  focus(): void {
    this.keyboard.offer(this.name()?.nativeElement);
  }

  protected choose(kind: string): void {
    this.kind.set(kind as QuickdialMode);
    this.changed.set(true);
    this.errors.set(noErrors);
  }

  protected type(name: keyof QuickDial, value: string, isText = true): void {
    const reset = name === 'contactId' && { contactNumberType: undefined };
    if (reset) {
      const before = this.awaitsNumbers();
      this.awaitsNumbers.set(this.pending.waitFor(() => {}));
      before?.();
    }
    const isId = !isText && name !== 'contactNumberType';
    this.typed.update((typed) => ({ ...typed, ...reset, [name]: isId ? Number(value) || undefined : value }));
    this.changed.set(true);
    this.errors.set(noErrors);
  }

  protected async save(): Promise<void> {
    if (!(await this.pending.settled()) || !this.complete() || this.sending()) return;
    const [kind, typed] = [this.kind(), { ...this.typed(), keycode: this.keyCode() }];
    this.typed.set(typed);
    const entry = QuickDialKeySetting.of(entryFor(kind, typed));
    this.sending.set(true);
    const answer = await this.store.update((keys) => keys.toSpliced(this.placeIn(keys), 1, entry));
    this.sending.set(false);
    if (answer?.success) {
      // Whoever has gone on typing has more to save.
      const isAll = this.kind() === kind && this.typed() === typed;
      this.changed.set(!isAll);
      if (isAll && (this.isNew || this.others)) return this.app.close();
      this.stored.set(entry);
      this.isSaved.set(isAll);
    } else if (answer) this.errors.set(errorsOf(answer, this.placeIn(this.keys()), this.words));
    this.app.recalcPopupSize();
  }

  protected cancel(): void {
    this.app.close();
  }

  protected labelOf(options: readonly TargetOption[], value: unknown): string {
    return options.find((option) => option.value === value)?.label ?? '';
  }

  /** Behind all others, too, when somebody has deleted it elsewhere meanwhile: what was typed is still wanted. */
  private placeIn(keys: readonly QuickDial[]): number {
    const stored = this.stored();
    const place = stored ? keys.findIndex((key) => asText(key) === asText(stored)) : -1;
    return place < 0 ? keys.length : place;
  }

  /** All that the server has, for those who may search it; the others choose among those they know. */
  private lookupOf(name: QuickDialField): string | undefined {
    const className = (this.others ? lookupsForOthers : lookups)[name];
    return className && this.registry.getEntity(className)?.lookup ? className : undefined;
  }

  /** Whoever can't switch to another line needs no choice of lines. */
  private mayChoose(name: QuickDialField): boolean {
    const isLine = name === 'silentEmergencyCallActiveRouteId';
    if (this.others) return true;
    return !isLine || (this.rights.hasRight('EditOwnVoipProfiles') && this.targets[name]().length > 1);
  }

  private isOffered(kind: QuickdialMode): boolean {
    if (this.others) return true;
    if (kind === 'TeamBooking')
      return this.rights.hasRight('BookIntoTeamOwn') && this.targets.teamBookingTeamId().length > 0;
    return kind !== 'SilentEmergencyCall' || this.rights.hasRight('ReadPersonVoipSoundFiles');
  }
}
