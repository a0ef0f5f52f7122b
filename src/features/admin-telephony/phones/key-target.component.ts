import { Component, computed, inject, resource } from '@angular/core';
import { ButtonConfigurationClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import {
  type ButtonConfiguration,
  ButtonConfigurationActionRequest,
  type ButtonConfigurationMetaResponse,
  type ButtonTypeMeta,
} from '#api/messages/autoconfig-devices';
import type { FormField } from '#ui/forms/contract/entity-screen';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { OptionEditComponent } from '#ui/forms/fields/option-edit.component';
import { EntityFieldComponent } from '#ui/forms/screen/entity-field.component';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';

/** What a key can refer to, and the flag of the types that use it. */
const targets = [
  ['name', 'hasNameField'],
  ['sipPhoneId', 'hasSipPhoneField'],
  ['groupId', 'hasGroupField'],
  ['teamId', 'hasTeamField'],
  ['routeId', 'hasRouteField'],
  ['number', 'hasNumberField'],
] as const;

const isUsed = (field: string, type: ButtonTypeMeta | undefined): boolean =>
  targets.some(([target, flag]) => target === field && !!type?.[flag]);

/** Not every key can do everything; the server tells by the names of the keys. */
function typesFor(
  key: string | undefined,
  { buttonTypes = [], buttonTypesByKeyRegex }: ButtonConfigurationMetaResponse,
): readonly ButtonTypeMeta[] {
  const fitting = [...(buttonTypesByKeyRegex ?? [])].filter(([pattern]) =>
    new RegExp(`^(?:${pattern})$`).test(key ?? ''),
  );
  const names = fitting.flatMap(([, types]) => types?.buttonTypes ?? []);
  return fitting.length
    ? buttonTypes.filter(({ buttonType = '' }) => names.includes(buttonType))
    : buttonTypes;
}

/** What a key does, and the one thing that it needs for it. */
@Component({
  selector: 'key-target',
  imports: [EntityFieldComponent, OptionEditComponent],
  host: { class: 'stack' },
  template: `
    <option-edit field="buttonType" [options]="options()" [nullable]="false" (valueChange)="clearUnused($event)" />
    @for (spec of fields(); track spec.field) { <entity-field [spec]="spec" /> }
  `,
})
export class KeyTargetComponent {
  private readonly form = inject(FormStateDirective).state;
  private readonly api = inject(ApiClientService);
  private readonly displays = inject(EntityDisplayService);
  private readonly phoneId = computed(
    () => (this.form().objects()[0] as ButtonConfiguration | undefined)?.autoconfigDeviceId,
  );
  private readonly meta = resource({
    params: () => this.phoneId() || undefined,
    loader: ({ params: autoconfigDeviceId }) =>
      new ButtonConfigurationClientService(this.api).getMeta(
        ButtonConfigurationActionRequest.of({ autoconfigDeviceId, action: 'Meta' }),
      ),
  });
  private readonly known = computed(() => (this.meta.hasValue() ? this.meta.value() : undefined));
  private readonly types = computed(() => {
    const known = this.known();
    return known ? typesFor(this.form().value('key'), known) : [];
  });

  protected readonly options = computed(() =>
    this.types().map(({ buttonType, label }) => ({ value: buttonType, label: label || buttonType })),
  );
  protected readonly fields = computed(() => {
    const type = this.typeOf(this.form().value('buttonType'));
    return targets
      .filter(([field]) => isUsed(field, type))
      .map(([field]) => ({ field, ...(field === 'sipPhoneId' && this.accounts()) }));
  });

  /** A phone can only use its own accounts; a server that does not name them leaves those of the person. */
  private accounts(): Pick<FormField<ButtonConfiguration>, 'options' | 'lookupFilter'> {
    const { parentSipPhoneIds = [], personId } = this.known() ?? {};
    if (!parentSipPhoneIds.length) return { lookupFilter: () => ({ personId }) };
    const nameOf = (id: number | undefined) => this.displays.get('Device', id)?.fullDisplay ?? String(id);
    return { options: () => parentSipPhoneIds.map((value) => ({ value, label: nameOf(value) })) };
  }

  protected clearUnused(buttonType: unknown): void {
    const type = this.typeOf(buttonType);
    for (const [field] of targets) if (!isUsed(field, type)) this.form().field(field).set(undefined);
  }

  private typeOf(name: unknown): ButtonTypeMeta | undefined {
    return this.types().find(({ buttonType }) => buttonType === name);
  }
}
