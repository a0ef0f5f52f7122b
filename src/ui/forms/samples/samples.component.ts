import { Component, computed, inject, signal } from '@angular/core';
import { UpdateError } from '#api/messages/data-access';
import { sessionTexts } from '#assets/i18n/texts';
import { toggled } from '#foundation/contract/helpers';
import { type LoadedTranslateService, TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import type { FormGroup } from '../contract/entity-screen';
import { FormState, type FormStateMode } from '../contract/form-state';
import { BoolEditComponent } from '../fields/bool-edit.component';
import { ErrorDisplayComponent } from '../fields/error-display.component';
import { FormStateDirective } from '../fields/form-state.directive';
import { NumberEditComponent } from '../fields/number-edit.component';
import { OptionEditComponent } from '../fields/option-edit.component';
import { TextEditComponent } from '../fields/text-edit.component';
import { EntityFieldsComponent } from '../screen/entity-fields.component';
import { ClipboardButtonComponent } from '../shared/clipboard-button.component';
import { FeedbackDisplayComponent } from '../shared/feedback-display.component';
import { OptionsSelectComponent } from '../shared/options-select.component';
import { tableColumns } from '../table/columns';
import { TableComponent } from '../table/table.component';
import { options, roomFields, type SampleRoom, sampleRoom } from './sample-data';

const modes = ['View', 'Modify', 'Delete', 'Create'] as const;
const onDemand = ['singleselect', 'multiselect', 'timezone', 'locale'];
const names = roomFields.fieldDescriptions
  .map(({ fieldName }) => fieldName)
  .filter((name) => !onDemand.includes(name));

/** For developers: every kind of field, and a table with very many rows. */
@Component({
  selector: 'forms-samples',
  imports: [
    BoolEditComponent,
    ClipboardButtonComponent,
    EntityFieldsComponent,
    ErrorDisplayComponent,
    FeedbackDisplayComponent,
    FormStateDirective,
    NumberEditComponent,
    OptionEditComponent,
    OptionsSelectComponent,
    TableComponent,
    TextEditComponent,
  ],
  templateUrl: './samples.component.html',
  styles: `
    :host { display: grid; grid-template-columns: repeat(auto-fit, minmax(20rem, 1fr)); gap: var(--space-5); padding: var(--space-5); }
    .demos { flex-wrap: wrap; }
    .wide { grid-column: 1 / -1; }
    c-table { height: 24rem; }
  `,
})
export class FormsTestAppComponent {
  private readonly texts = inject(TranslateService) as LoadedTranslateService;
  protected readonly ready = signal(false);

  /** Those of one mode, or of all. */
  protected readonly demos = [
    ...modes.flatMap((mode) => [`singleselect ${mode}`, `multiselect ${mode}`]),
    'timezone edit',
    'locale edit',
  ];
  protected readonly shownDemos = signal<readonly string[]>([]);
  private readonly isShown = (field: string) => (form: FormState<SampleRoom>) =>
    [`${field} ${form.mode()}`, `${field} edit`].some((demo) => this.shownDemos().includes(demo));
  protected readonly groups: readonly FormGroup<SampleRoom>[] = [
    {
      fields: [
        {
          field: 'singleselect',
          inputs: { label: 'Single selection' },
          options: () => options.map((value) => ({ value, label: value })),
          visible: this.isShown('singleselect'),
        },
        {
          field: 'multiselect',
          inputs: { options, label: 'Multiple selection' },
          visible: this.isShown('multiselect'),
        },
        { field: 'timezone', visible: this.isShown('timezone') },
        { field: 'locale', inputs: { label: 'Locale' }, visible: this.isShown('locale') },
        ...names,
      ],
    },
  ];
  protected readonly forms = [
    ...modes.map((mode) => this.open(mode, sampleRoom(3))),
    ...modes.slice(0, 3).map((mode) => this.open(mode, sampleRoom(4), sampleRoom(4), sampleRoom(7))),
    this.open('Modify', sampleRoom(5)),
  ];

  protected readonly kinds = [
    { value: undefined, labelKey: 'generic.all' },
    ...['Meeting', 'Workshop', 'Quiet'].map((value) => ({ value, labelKey: `forms.sample.kind.${value}` })),
  ];
  protected readonly chosenKinds = signal<readonly (string | undefined)[]>([]);
  protected readonly wait = signal<number | undefined>(90);
  protected readonly volume = signal<number | undefined>(40);
  protected readonly device = signal<string | undefined>('headset');
  protected readonly devices = [
    { value: 'headset', label: 'Headset', iconCssClass: 'icon-headset' },
    { value: 'deskphone', label: 'Tischtelefon', iconCssClass: 'icon-deskphone' },
  ];

  private readonly all = Array.from({ length: 10_000 }, (_, i) => sampleRoom(i + 1));
  protected readonly columns = computed(() =>
    tableColumns<SampleRoom>(
      names.map((field) => ({ field, orderField: field })),
      roomFields,
      { texts: this.texts },
    ),
  );
  protected readonly order = signal({ field: 'name', descending: false });
  protected readonly rows = computed(() => {
    const { descending, field } = this.order();
    const column = this.columns().find(({ id }) => id === field);
    const { compare } = new Intl.Collator('de', { numeric: true });
    const texts = new Map(this.all.map((row) => [row, column?.text(row) ?? '']));
    const sign = descending ? -1 : 1;
    return [...this.all].sort((a, b) => sign * compare(texts.get(a) ?? '', texts.get(b) ?? ''));
  });
  protected readonly selected = signal<readonly number[]>([2]);
  protected readonly idOf = ({ id }: SampleRoom) => id;

  constructor() {
    inject(AppRef, { optional: true })?.setTitle('Forms', undefined, 'icon-settings');
    const refused = UpdateError.of({ message: 'I am a nice example of a global error message' });
    this.forms[1]?.errors.set({ global: [refused], byField: new Map() });
    this.forms.at(-1)?.processing.set(true);
    void this.texts.addTexts(sessionTexts).then(() => this.ready.set(true));
  }

  protected toggle(demo: string): void {
    this.shownDemos.update((shown) => toggled(shown, demo));
  }

  protected sort(field: string): void {
    this.order.update((order) => ({ field, descending: order.field === field && !order.descending }));
  }

  private open(mode: FormStateMode, ...objects: readonly SampleRoom[]): FormState<SampleRoom> {
    const rights = { editAllowed: true, deleteAllowed: true };
    const form = new FormState<SampleRoom>({ fields: roomFields, objects, ...rights });
    form.setMode(mode);
    return form;
  }
}
