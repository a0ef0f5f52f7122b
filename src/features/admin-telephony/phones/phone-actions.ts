import { AutoconfigDeviceDetailsClientService } from '#api/clients/entities';
import {
  AutoconfigDevice,
  type AutoconfigDeviceButton,
  type AutoconfigDeviceDetails,
  AutoconfigDeviceDetailsActionRequest,
} from '#api/messages/autoconfig-devices';
import type { EntityAction } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import type { FormState } from '#ui/forms/contract/form-state';
import { failuresIn } from '../failures';
import { replaceMacs } from './replace-phones';
import { ReplacementsComponent } from './replacements.component';

type Action = EntityAction<AutoconfigDeviceDetails>;

const perform =
  (
    content: (values: { readonly from?: number }) => Partial<AutoconfigDeviceDetailsActionRequest>,
  ): Action['run'] =>
  async (api, ids, _, values) => {
    const request = AutoconfigDeviceDetailsActionRequest.of({
      autoconfigDeviceIds: ids.map(Number),
      ...content(values),
    });
    const { failures } = await new AutoconfigDeviceDetailsClientService(api).performAction(request);
    return failuresIn(failures);
  };

/** Those that the server offers for each of the phones, in the order of the first one. */
export function commonButtons(phones: readonly AutoconfigDeviceDetails[]): readonly AutoconfigDeviceButton[] {
  const [first, ...others] = phones.map(({ buttons }) => buttons ?? []);
  return (first ?? []).filter(({ buttonType }) =>
    others.every((buttons) => buttons.some((other) => other.buttonType === buttonType)),
  );
}

export const phoneActions = (form: FormState<AutoconfigDeviceDetails>): readonly Action[] => [
  ...commonButtons(form.objects()).map(
    ({ buttonType, confirmation, description, label }): Action => ({
      labelKey: label || String(buttonType),
      labelDescriptionKey: description,
      confirmKey: confirmation || undefined,
      run: perform(() => ({ buttonAction: buttonType })),
    }),
  ),
  {
    labelKey: 'autoconfigDevice.action.copyButtonConfiguration',
    iconCssClass: 'icon-copy',
    visible: ({ content }) => !!content().editAllowed,
    fields: [
      {
        name: 'from',
        labelKey: 'autoconfigDevice.action.copyFrom',
        type: FieldTypes.LookupNotNull(AutoconfigDevice),
      },
    ],
    run: perform(({ from = 0 }) => ({ copyButtonConfigurationsFrom: from })),
  },
  {
    labelKey: 'autoconfigDevice.action.replace',
    iconCssClass: 'icon-deskphone',
    visible: ({ content }) => !!content().editAllowed,
    fields: [
      {
        name: 'pairs',
        labelKey: 'autoconfigDevice.replace.pairs',
        type: FieldTypes.StringNotNull(0, { multiline: true }),
        component: ReplacementsComponent,
        start: (form) =>
          form
            .objects()
            .flatMap(({ macAddressBeautified: mac }) => (mac ? `${mac}, ` : []))
            .join('\n'),
      },
    ],
    run: (api, _ids, _form, { pairs }) => replaceMacs(api, pairs),
  },
];
