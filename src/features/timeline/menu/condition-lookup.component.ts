import { Component, computed, inject, input, output, resource, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { debounceTime, distinctUntilChanged, switchMap } from 'rxjs';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { SettingComponent } from '#features/settings/shared/setting.component';
import { EqualityHelper } from '#foundation/contract/equality';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { RightsService } from '#ui/frame/contract/rights';
import { type Choice, ComboboxComponent } from '#ui/widgets/combobox';
import { TranslatePipe } from '#ui/widgets/translate';
import { displayTypeOf, findChoices, type LookupKind } from './condition-sources';

const typingMsecs = 250;
/** Takes the condition away. */
const anybody = 0;

/** One person, line or whatever else out of many, found by name. */
@Component({
  selector: 'condition-lookup',
  imports: [ComboboxComponent, SettingComponent, TranslatePipe],
  template: `
    <ui-setting [label]="label()" [changed]="changed()">
      <ui-combobox
        [searchedFor]="found().term"
        [label]="label() | translate"
        [placeholder]="placeholder() | translate"
        [choices]="choices()"
        [value]="chosenId()"
        (valueChange)="term.set(''); chosen.emit($event || undefined)"
        (typed)="term.set($event)"
      />
    </ui-setting>
  `,
  styles: 'ui-combobox { width: 15rem; }',
})
export class ConditionLookupComponent {
  /** The key of a text. */
  readonly label = input.required<string>();
  readonly placeholder = input('generic.all');
  readonly changed = input(false);
  readonly kind = input.required<LookupKind>();
  readonly chosenId = input<number>();
  /** Whose people, lines and the like are offered to users who may see the calls of several companies. */
  readonly companyId = input<number>();
  readonly chosen = output<number | undefined>();

  private readonly api = inject(ApiClientService);
  private readonly displays = inject(EntityDisplayService);
  private readonly rights = inject(RightsService);
  private readonly user = inject(LoginService).user;
  protected readonly term = signal('');
  private readonly asked = computed(() => ({ term: this.term(), companyId: this.companyId() }));
  protected readonly found = toSignal(
    toObservable(this.asked).pipe(
      debounceTime(typingMsecs),
      distinctUntilChanged((before, now) => EqualityHelper.equals(before, now)),
      switchMap(async ({ term }) => ({ term, choices: await this.find(term) })),
    ),
    { initialValue: { term: '', choices: [] } },
  );
  /** Conditions are kept longer than names are known. */
  private readonly present = resource({
    params: () => (this.chosenId() && !this.nameOf(this.chosenId()) ? this.chosenId() : undefined),
    loader: ({ params: id }) => this.find([id]),
    defaultValue: [],
  });

  protected readonly choices = computed((): readonly Choice<number>[] => {
    const [found, id] = [this.found().choices, this.chosenId()];
    if (!id || this.term().trim()) return found;
    const named = this.present.value().find(({ value }) => value === id);
    const present = named ?? { value: id, label: this.nameOf(id) ?? String(id) };
    return [{ value: anybody, label: '–' }, present, ...found.filter(({ value }) => value !== id)];
  });

  private nameOf(id = 0): string | undefined {
    return this.displays.get(displayTypeOf(this.kind()), id)?.fullDisplay;
  }

  /** A list that can't be had offers what is known. */
  private find(wanted: string | readonly number[]): Promise<readonly Choice<number>[]> {
    const { userCompanyId, userTenantId } = this.user.value ?? {};
    const isOwnCompany =
      this.kind() === 'Colleague' ||
      (this.kind() === 'Person' && !this.rights.hasRight('ReadTenantVoipCalls'));
    const scope = {
      companyId: isOwnCompany ? userCompanyId : this.companyId(),
      tenantId: this.rights.hasRight('ReadAllVoipCalls') ? undefined : userTenantId,
    };
    return findChoices(this.kind(), wanted, scope, this.api, this.displays).catch(() => []);
  }
}
