import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { RoleDetailsClientService } from '#api/clients/organisation';
import { ApiClientService } from '#api/contract/api-client';
import type { Data } from '#api/contract/messages';
import { DaoQueryRequest } from '#api/messages/data-access';
import { type RoleDetails, RoleRequest } from '#api/messages/roles';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { BoolEditComponent } from '#ui/forms/fields/bool-edit.component';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { OptionEditComponent } from '#ui/forms/fields/option-edit.component';
import { GenericSearchComponent } from '#ui/widgets/search';
import { TranslatePipe } from '#ui/widgets/translate';
import {
  type Group,
  isSwitch,
  rightsOf,
  scopes,
  summaryOf,
  withLoss,
  withNamedRights,
  withSelection,
} from './role-rights';

const log = getLogger('RoleRights');

/** What a role allows, group by group: yes or no, or how widely. */
@Component({
  selector: 'role-rights',
  imports: [BoolEditComponent, OptionEditComponent, GenericSearchComponent, TranslatePipe],
  templateUrl: './role-rights.component.html',
  styles: `
    :host { display: grid; gap: var(--space-4); }
    details textarea { margin: var(--space-3) 0; }
    .hint { margin-top: calc(-1 * var(--space-3)); }
  `,
})
export class RoleRightsComponent {
  private readonly roles = new RoleDetailsClientService(inject(ApiClientService));
  private readonly texts = inject(TranslateService);
  private readonly form = inject(FormStateDirective).state;

  private readonly objects = computed(() => this.form().objects() as readonly Data<RoleDetails>[]);
  /** What there is to allow; a new role has to ask for it. */
  private readonly asked = signal<Data<RoleDetails> | undefined>(undefined);
  private readonly known = computed(
    () => this.objects().find(({ rightsGroups }) => rightsGroups?.length) ?? this.asked(),
  );

  protected readonly several = computed(() => this.form().multiselect());
  protected readonly editing = computed(() => this.form().modify());
  private readonly field = computed(() => this.form().field<readonly string[]>('role.rights'));
  /** Several roles all get some rights, or lose some. */
  protected readonly losing = signal(false);
  /** Those of the role; of several roles, what is to be given or taken. */
  private readonly rights = computed(
    (): ReadonlySet<string> => setOf(this.several() && !this.field().modified() ? [] : this.field().value()),
  );
  private readonly before = computed((): ReadonlySet<string> => setOf(this.objects()[0]?.role?.rights));
  protected readonly added = computed(() => this.namesOf(this.rights(), this.before()));
  protected readonly removed = computed(() => this.namesOf(this.before(), this.rights()));

  protected readonly search = signal('');
  protected readonly named = signal('');
  protected readonly categories = computed(() => {
    const wanted = this.search().toLowerCase();
    const groups = (this.known()?.rightsGroups ?? []).filter((group) => group !== undefined);
    const found = groups.filter(({ label }) => label?.toLowerCase().includes(wanted));
    return [...Map.groupBy(found, ({ category = '' }) => category)].map(([name, inCategory]) => ({
      name,
      groups: inCategory.map((group) => this.describe(group)),
    }));
  });

  constructor() {
    effect(() => {
      if (!this.known()) untracked(() => void this.ask());
    });
  }

  protected choose(group: Group, right: unknown): void {
    const change = this.several() && this.losing() ? withLoss : withSelection;
    this.set(change(this.rights(), group, right as string | undefined));
  }

  protected begin(losing: boolean): void {
    this.losing.set(losing);
    this.field().reset();
  }

  protected addNamed(): void {
    const known = this.known();
    if (known) this.set(withNamedRights(this.rights(), this.named().trim(), known));
    this.named.set('');
  }

  private set(rights: ReadonlySet<string>): void {
    this.field().set([...rights]);
    if (this.several()) this.field().setAction(this.losing() ? 'Remove' : 'Extend');
  }

  private describe(group: Group) {
    const { descriptionByUserRight: descriptions } = this.known() ?? {};
    const { label = '', name = '', right = '' } = group;
    const held = rightsOf(group).filter((name) => this.rights().has(name));
    const selected = this.several() && this.losing() ? held.at(-1) : held[0];
    const all = this.objects().map(({ role }) => setOf(role?.rights));
    return {
      group,
      label,
      isSwitch: isSwitch(group),
      selected,
      description: descriptions?.get(right) ?? descriptions?.get(name) ?? descriptions?.get(label),
      options: isSwitch(group)
        ? [{ value: right, labelKey: 'generic.yes' }]
        : scopes.flatMap(({ name: scope, ...option }) =>
            group[scope] ? { ...option, value: group[scope] } : [],
          ),
      summary: summaryOf(all, group)
        .map((key) => this.texts.getTranslation(key))
        .join(', '),
    };
  }

  private namesOf(rights: ReadonlySet<string>, without: ReadonlySet<string>): string {
    const labels = this.known()?.labelByUserRight;
    return [...rights]
      .filter((right) => !without.has(right))
      .map((right) => labels?.get(right) ?? right)
      .join(', ');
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
    }
  }
}

const setOf = (rights: readonly (string | undefined)[] | undefined): ReadonlySet<string> =>
  new Set((rights ?? []).filter((right) => right !== undefined));
