import { NgComponentOutlet } from '@angular/common';
import {
  ChangeDetectorRef,
  Component,
  computed,
  inject,
  input,
  signal,
  type TemplateRef,
  type Type,
  viewChild,
} from '@angular/core';
import { ObjectAttachment } from '#api/messages/contacts';
import { languageName, zoneName } from '#foundation/i18n/locale';
import type { DropdownOption } from '#ui/frame/contract/popup';
import { AttachmentEditComponent } from '../attachments/attachment-edit.component';
import type { AnyEntity, FormField } from '../contract/entity-screen';
import {
  BooleanFieldType,
  CollectionFieldType,
  DateFieldType,
  EnumFieldType,
  FieldType,
  I18nFieldType,
  LookupFieldType,
  NumberFieldType,
  StringFieldType,
} from '../contract/field-types';
import { inlineTypeOf } from '../contract/fields';
import type { FieldPlace, FormState } from '../contract/form-state';
import { BoolEditComponent } from '../fields/bool-edit.component';
import { CollectionEditComponent } from '../fields/collection-edit.component';
import { DateTimeEditComponent } from '../fields/date-time-edit.component';
import { EnumListEditComponent } from '../fields/enum-list-edit.component';
import { FormStateDirective } from '../fields/form-state.directive';
import { LanguageTextEditComponent } from '../fields/language-text-edit.component';
import { LookupEditComponent } from '../fields/lookup-edit.component';
import { MultiValueSelectComponent } from '../fields/multi-value-select.component';
import { MultilineEditComponent } from '../fields/multiline-edit.component';
import { NumberEditComponent } from '../fields/number-edit.component';
import { OptionEditComponent } from '../fields/option-edit.component';
import { fieldsInRows } from '../fields/row-fields';
import { TextEditComponent } from '../fields/text-edit.component';
import { isEmptyValue } from '../state/values';

/** The first type that fits decides. */
const controls: readonly (readonly [
  type: abstract new (...args: never[]) => FieldType,
  control: Type<unknown>,
])[] = [
  [BooleanFieldType, BoolEditComponent],
  [NumberFieldType, NumberEditComponent],
  [DateFieldType, DateTimeEditComponent],
  [EnumFieldType, OptionEditComponent],
  [I18nFieldType, LanguageTextEditComponent],
  [LookupFieldType, LookupEditComponent],
  [FieldType, TextEditComponent],
];

/** Texts that can only have certain values, which nobody should have to know by heart. */
const knownTexts: Readonly<
  Record<string, (isNamed: (value: string) => boolean) => readonly DropdownOption<unknown>[]>
> = {
  Locale: () => ['de', 'en'].map((value) => ({ value, label: languageName(value) })),
  TimeZone: (isNamed) =>
    Intl.supportedValuesOf('timeZone').map((value) => ({
      value,
      label: isNamed(value) ? zoneName(value) : value,
    })),
};

function controlFor(type: FieldType | undefined): Type<unknown> {
  if (type instanceof CollectionFieldType) {
    const inline = inlineTypeOf(type)?.type;
    const entry = inline && new inline();
    if (entry && (entry instanceof ObjectAttachment || 'mimeDocumentId' in entry))
      return AttachmentEditComponent;
    if (inline) return MultilineEditComponent;
    if (type.valueType instanceof EnumFieldType) return EnumListEditComponent;
    return type.valueType instanceof LookupFieldType ? CollectionEditComponent : MultiValueSelectComponent;
  }
  return controls.find(([known]) => type instanceof known)?.[1] ?? TextEditComponent;
}

/** What nobody can enter here is only of use with something in it. */
export function isFieldShown(spec: FormField<AnyEntity>, form: FormState): boolean {
  const field = form.field(spec.field);
  if (!(spec.visible?.(form) ?? true) || !field.visible()) return false;
  // Some numbers stand for nothing, which is not worth a line while nobody can enter one.
  const { hideEmptyValue } = spec.inputs ?? {};
  if (!form.modify() && hideEmptyValue !== undefined && field.value() === hideEmptyValue) return false;
  return (
    !spec.disabled?.(form) || !isEmptyValue(field.value(), field.type) || field.alternatives().length > 0
  );
}

/** The field and, in a list of objects, those of each row: all that can be put right, whether or not it is drawn. */
export function placesOf(spec: FormField<AnyEntity>, form: FormState, tab: string): readonly FieldPlace[] {
  if (!isFieldShown(spec, form)) return [];
  const hasRows = !spec.component && controlFor(form.field(spec.field).type) === MultilineEditComponent;
  const inRows = hasRows ? fieldsInRows(spec, form).flat() : [];
  const { nullable } = spec.inputs ?? {};
  const own = { path: spec.field, tab, required: nullable === false };
  return [own, ...inRows.flatMap((inner) => placesOf(inner, form, tab))];
}

/** Any field of the form around it, in the control that fits its type. */
@Component({
  selector: 'entity-field',
  imports: [NgComponentOutlet],
  host: { style: 'display: contents', '(focusin)': 'nameAll()' },
  template: `
    @if (isShown()) {
      <ng-container *ngComponentOutlet="control(); inputs: inputs()" />
    }
    <ng-template #rowField let-spec><entity-field [spec]="spec" /></ng-template>
  `,
})
export class EntityFieldComponent {
  readonly spec = input.required<FormField<AnyEntity>>();
  protected readonly form = inject(FormStateDirective).state;

  private readonly rowField = viewChild.required<TemplateRef<unknown>>('rowField');
  protected readonly isShown = computed(() => isFieldShown(this.spec(), this.form()));
  private readonly type = computed(() => this.form().field(this.spec().field).type);
  private readonly contentType = computed(() => {
    const type = this.type();
    return type instanceof StringFieldType ? type.content?.contentType : undefined;
  });
  private readonly namesAll = signal(false);
  private readonly options = computed(() => {
    const isNamed = (value: string) =>
      this.namesAll() || value === this.form().field(this.spec().field).value();
    return this.spec().options?.(this.form()) ?? knownTexts[this.contentType() ?? '']?.(isNamed);
  });
  protected readonly control = computed(
    () => this.spec().component ?? (this.options() ? OptionEditComponent : controlFor(this.type())),
  );
  protected readonly inputs = computed(() => {
    const [spec, form] = [this.spec(), this.form()];
    const { field, labelDescriptionKey, labelKey } = spec;
    return {
      field,
      labelDescriptionKey,
      labelKey,
      disabled: spec.disabled?.(form) ?? false,
      ...this.special(),
      ...spec.inputs,
    };
  });

  private readonly view = inject(ChangeDetectorRef);
  /** To name all time zones takes longer than a frame, so nobody waits for it before the list opens. */
  protected nameAll(): void {
    if (this.namesAll() || this.contentType() !== 'TimeZone') return;
    this.namesAll.set(true);
    this.view.detectChanges();
  }

  /** What only some controls understand. */
  private special(): object {
    const [spec, form, type] = [this.spec(), this.form(), this.type()];
    switch (this.control()) {
      case OptionEditComponent:
        return { options: this.options(), optionType: spec.optionType ?? 'Dropdown' };
      case LookupEditComponent:
      case CollectionEditComponent:
        return { lookupFilter: spec.lookupFilter?.(form), onlyWritable: spec.onlyWritable };
      case MultilineEditComponent:
        return { rowFields: spec.rowFields, rowField: this.rowField() };
      case TextEditComponent: {
        const content = type instanceof StringFieldType ? type.content : undefined;
        return {
          multiline: spec.multiline ?? content?.multiline ?? false,
          password: spec.password ?? false,
          suggestions: spec.suggestions?.(form) ?? [],
        };
      }
      default:
        return {};
    }
  }
}
