import { Component, computed, DestroyRef, effect, inject, signal, untracked } from '@angular/core';
import { RoleDetailsClientService } from '#api/clients/organisation';
import { ApiClientService } from '#api/contract/api-client';
import type { Data } from '#api/contract/messages';
import { DaoQueryRequest } from '#api/messages/data-access';
import { type RoleDetails, RoleRequest } from '#api/messages/roles';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { getUsedLocale } from '#foundation/i18n/locale';
import { fold, searchable } from '#foundation/search';
import { BoolEditComponent } from '#ui/forms/fields/bool-edit.component';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { OptionEditComponent } from '#ui/forms/fields/option-edit.component';
import { ClipboardButtonComponent } from '#ui/forms/shared/clipboard-button.component';
import { NotificationService } from '#ui/frame/contract/notifications';
import { PendingInput } from '#ui/widgets/pending-input';
import { GenericSearchComponent } from '#ui/widgets/search';
import { TranslatePipe } from '#ui/widgets/translate';
import {
  type Choices,
  type Group,
  isSwitch,
  orMore,
  scopes,
  selectedRight,
  summaryOf,
  withChoices,
  withNamedChoices,
  withNamedRights,
  withoutRight,
  withSelection,
} from './role-rights';

const log = getLogger('RoleRights');

/** What a role allows, group by group: yes or no, or how widely. */
@Component({
  selector: 'role-rights',
  imports: [
    BoolEditComponent,
    ClipboardButtonComponent,
    OptionEditComponent,
    GenericSearchComponent,
    TranslatePipe,
  ],
  templateUrl: './role-rights.component.html',
  styles: `
    :host { display: grid; gap: var(--space-4); }
    details textarea { margin: var(--space-3) 0; }
    .allowed { --text-muted: var(--text); font-weight: var(--weight-strong); }
    .hint { margin-top: calc(-1 * var(--space-3)); }
  `,
})
export class RoleRightsComponent {
  private readonly roles = new RoleDetailsClientService(inject(ApiClientService));
  private readonly texts = inject(TranslateService);
  private readonly notifications = inject(NotificationService);
  private readonly form = inject(FormStateDirective).state;

  private readonly objects = computed(() => this.form().objects() as readonly Data<RoleDetails>[]);
  /** What there is to allow; a new role has to ask for it. */
  private readonly asked = signal<Data<RoleDetails> | undefined>(undefined);
  private readonly known = computed(
    () => this.objects().find(({ rightsGroups }) => rightsGroups?.length) ?? this.asked(),
  );

  private readonly groups = computed(() =>
    (this.known()?.rightsGroups ?? []).filter((group) => group !== undefined),
  );

  protected readonly several = computed(() => this.form().multiselect());
  protected readonly editing = computed(() => this.form().modify());
  private readonly field = computed(() => this.form().field<readonly string[]>('role.rights'));
  private readonly rights = computed(() => setOf(this.field().value()));
  private readonly choices = computed(() => this.form().field<Choices>('rightToApplyByGroup'));

  private readonly before = computed(() => this.objects().map(({ role }) => setOf(role?.rights)));
  private readonly after = computed(() => {
    const choices = this.choices().value() ?? new Map();
    return this.several()
      ? this.before().map((rights) => withChoices(rights, this.groups(), choices))
      : [this.rights()];
  });
  protected readonly added = computed(() => this.namesOf(this.after(), this.before()));
  protected readonly removed = computed(() => this.namesOf(this.before(), this.after()));

  /** One name a line, as the field for them takes it in another role. */
  protected readonly allowed = computed(() => {
    const labels = this.known()?.labelByUserRight;
    const names = this.several() ? [] : [...this.rights()].map((right) => labels?.get(right) ?? right);
    return [...new Set(names)].sort(new Intl.Collator(getUsedLocale()).compare).join('\n');
  });

  protected readonly search = signal('');
  protected readonly named = signal('');
  /** What was named and is no right that can be given here. */
  protected readonly ignored = signal('');
  private readonly pending = inject(PendingInput);
  /** They are added as soon as the rights are known to which they belong. */
  protected readonly awaited = signal<((isDone: boolean) => void) | undefined>(undefined);
  protected readonly categories = computed(() => {
    const wanted = fold(this.search().trim());
    const found = this.groups().filter(({ label }) => searchable(label ?? '').includes(wanted));
    return [...Map.groupBy(found, ({ category = '' }) => category)].map(([name, inCategory]) => ({
      name,
      groups: inCategory.map((group) => this.describe(group)),
    }));
  });

  constructor() {
    effect(() => {
      if (!this.known()) untracked(() => void this.ask());
      else if (this.awaited()) untracked(() => this.addNamed());
    });
    inject(DestroyRef).onDestroy(() => this.awaited()?.(false));
  }

  protected choose(group: Group, right: string | undefined): void {
    this.field().set([...withSelection(this.rights(), group, right)]);
  }

  /** Nothing chosen leaves the roles as they are. */
  protected chooseForAll({ name }: Group, right: string | undefined): void {
    const choices = new Map(this.choices().value());
    if (right === undefined) choices.delete(name);
    else choices.set(name, right);
    this.choices().set(choices);
  }

  /** Leaving the field counts as well, so that nothing typed is lost. */
  protected addNamed(): void {
    const [known, text] = [this.known(), this.named().trim()];
    if (!known) {
      if (text && !this.awaited()) this.awaited.set(this.pending.waitFor(() => this.named.set('')));
      return;
    }
    if (this.several())
      this.choices().set(withNamedChoices(this.choices().value() ?? new Map(), text, known));
    else this.field().set([...withNamedRights(this.rights(), text, known)]);
    if (text) this.ignored.set(withoutRight(text, known).join(', '));
    this.named.set('');
    this.awaited()?.(true);
    this.awaited.set(undefined);
  }

  private describe(group: Group) {
    const { descriptionByUserRight: descriptions } = this.known() ?? {};
    const { label = '', name = '', right = '' } = group;
    const offered = isSwitch(group)
      ? [{ value: right, labelKey: 'generic.yes' }]
      : scopes.flatMap(({ name: scope, ...option }) =>
          group[scope] ? { ...option, value: group[scope] } : [],
        );
    const none = { value: '', labelKey: isSwitch(group) ? 'generic.no' : 'generic.none' };
    const choice = this.choices().value()?.get(name);
    const least = offered.find(({ value }) => choice === orMore + value);
    const orWider = least && {
      value: choice!,
      label: this.texts.getTranslation('role.orMore', this.texts.getTranslation(least.labelKey)),
    };
    /** What all of them have already. */
    const isPresent = (value: string) =>
      choice === undefined && this.before().every((rights) => (selectedRight(rights, group) ?? '') === value);
    const forAll = [...offered, none].map((option) => ({
      ...option,
      disabled: (isSwitch(group) || option !== none) && isPresent(option.value),
    }));
    return {
      group,
      label,
      isSwitch: isSwitch(group),
      isAllowed: this.after().some((rights) => selectedRight(rights, group) !== undefined),
      selected: this.several() ? choice : selectedRight(this.rights(), group),
      description: descriptions?.get(right) ?? descriptions?.get(name) ?? descriptions?.get(label),
      options: this.several() ? [...forAll, ...(orWider ? [orWider] : [])] : offered,
      summary: summaryOf(this.before(), group)
        .map((key) => this.texts.getTranslation(key))
        .join(', '),
    };
  }

  /** What any of the roles has on the one side and not on the other. */
  private namesOf(sides: readonly ReadonlySet<string>[], others: readonly ReadonlySet<string>[]): string {
    const labels = this.known()?.labelByUserRight;
    const rights = sides.flatMap((side, i) => [...side].filter((right) => !others[i]?.has(right)));
    return [...new Set(rights)].map((right) => labels?.get(right) ?? right).join(', ');
  }

  private async ask(): Promise<void> {
    const request = RoleRequest.of({ metaData: true, twoLetterLang: this.texts.usedLanguage });
    try {
      const answer = await this.roles.query(
        DaoQueryRequest.of({ request, maxResults: 1, fieldList: ['ApiDetails'] }),
      );
      this.asked.set(answer.full?.[0] as Data<RoleDetails> | undefined);
    } catch (error) {
      log.reason('The list of rights could not be read', error)();
      this.awaited()?.(false);
      this.awaited.set(undefined);
      this.notifications.publishError(error);
    }
  }
}

const setOf = (rights: readonly (string | undefined)[] | undefined): ReadonlySet<string> =>
  new Set((rights ?? []).filter((right) => right !== undefined));
