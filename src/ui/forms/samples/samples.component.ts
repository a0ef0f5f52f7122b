import { Component, computed, inject, signal } from '@angular/core';
import { sessionTexts } from '../../../assets/i18n/texts';
import { type LoadedTranslateService, TranslateService } from '../../../foundation/contract/texts';
import type { FormGroup } from '../contract/entity-screen';
import { FormState } from '../contract/form-state';
import { BoolEditComponent } from '../fields/bool-edit.component';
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
import { roomFields, type SampleRoom, sampleRoom } from './sample-data';

const names = roomFields.fieldDescriptions.map(({ fieldName }) => fieldName);

/** For developers: every kind of field, and a table with very many rows. */
@Component({
  selector: 'forms-samples',
  imports: [
    BoolEditComponent,
    ClipboardButtonComponent,
    EntityFieldsComponent,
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
    .wide { grid-column: 1 / -1; }
    c-table { height: 24rem; }
  `,
})
export class FormsSamplesComponent {
  private readonly texts = inject(TranslateService) as LoadedTranslateService;
  protected readonly ready = signal(false);

  protected readonly groups: readonly FormGroup<SampleRoom>[] = [{ fields: names }];
  protected readonly one = this.open(sampleRoom(3));
  protected readonly several = this.open(sampleRoom(4), sampleRoom(7));
  protected readonly viewed = this.open(sampleRoom(5));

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
    this.viewed.setMode('View');
    void this.texts.addTexts(sessionTexts).then(() => this.ready.set(true));
  }

  protected sort(field: string): void {
    this.order.update((order) => ({ field, descending: order.field === field && !order.descending }));
  }

  private open(...objects: readonly SampleRoom[]): FormState<SampleRoom> {
    const form = new FormState<SampleRoom>({ fields: roomFields, objects, editAllowed: true });
    form.setMode('Modify');
    return form;
  }
}
