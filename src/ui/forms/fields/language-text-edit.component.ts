import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed } from '@angular/core';
import { inUsedLanguage, languageName, TranslateHelper, writtenLanguages } from '#foundation/i18n/locale';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { I18nFieldType } from '../contract/field-types';
import { FormFieldBase } from './form-field';
import { FieldNotesComponent, LabelComponent } from './parts';

/** The same text in several languages, each on a line of its own. */
@Component({
  selector: 'language-text-edit',
  imports: [
    CdkMenu,
    CdkMenuItem,
    CdkMenuTrigger,
    LabelComponent,
    FieldNotesComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  template: `
    <c-label [labelData]="this" />
    @if (!editing()) {
      <p>{{ shownText() }}</p>
    } @else {
      @for (locale of locales(); track locale; let first = $first) {
        <span class="line">
        <span class="with-icon grow">
          <input
            #input
            class="input"
            [id]="first ? id : id + locale"
            [value]="current()?.get(locale) ?? ''"
            [placeholder]="placeholderText()"
            [disabled]="isDisabled()"
            [attr.aria-label]="first ? null : labelText() + ', ' + nameOf(locale)"
            [attr.aria-invalid]="hasErrors() || null"
            (input)="write(locale, input.value)"
          />
          <kbd class="end" [title]="nameOf(locale)">{{ locale }}</kbd>
        </span>
        @if (!first && !isDisabled() && !state()?.differing()?.length) {
          <button
            class="btn btn-icon btn-quiet"
            type="button"
            [text-tooltip]="('form.removeValue' | translate) + ': ' + nameOf(locale)"
            (click)="remove(locale)"
          >
            <i class="icon icon-close" aria-hidden="true"></i>
          </button>
        }
        </span>
      }
      @if (!isDisabled() && !alternatives().length) {
        <button class="btn btn-quiet btn-s flush" type="button" [cdkMenuTriggerFor]="languages">
          <i class="icon icon-plus" aria-hidden="true"></i>{{ 'form.language.add' | translate }}
        </button>
      }
    }
    <field-notes [of]="this" />
    <ng-template #languages>
      <div class="popup menu" cdkMenu>
        @for (locale of missing(); track locale) {
          <button class="menu-item" type="button" cdkMenuItem (cdkMenuItemTriggered)="add(locale)">{{ nameOf(locale) }}</button>
        }
      </div>
    </ng-template>
  `,
  styles: '.btn { width: fit-content; }',
})
export class LanguageTextEditComponent extends FormFieldBase<ReadonlyMap<string, string>> {
  /** The user's own language is always there; of several entities, all that any of them has. */
  protected readonly locales = computed(() => {
    const texts = [this.current(), ...(this.state()?.differing() ?? [])];
    return [
      ...new Set([TranslateHelper.globalLanguage, ...texts.flatMap((text) => [...(text?.keys() ?? [])])]),
    ];
  });
  protected readonly missing = computed(() =>
    writtenLanguages.filter((locale) => !this.locales().includes(locale)),
  );

  override textOf(value: ReadonlyMap<string, string> | undefined): string {
    return inUsedLanguage(value) ?? '';
  }

  protected readonly nameOf = languageName;

  /** The texts of all languages are kept together. */
  protected override hintText(): string | undefined {
    const isReplaced = this.state()?.differing().length && this.state()?.modified();
    return isReplaced ? this.texts.getTranslation('form.language.replaced') : super.hintText();
  }

  /** Whoever translates one text of a form wants to translate the others as well. */
  protected add(locale: string): void {
    this.setValue(new Map(this.current()).set(locale, ''));
    const form = this.form?.state();
    for (const [path, { type }] of form?.content().fields.byField ?? []) {
      const field = type instanceof I18nFieldType && form?.field<ReadonlyMap<string, string>>(path);
      if (!field || field.disabled() || field.alternatives().length || field.value()?.has(locale)) continue;
      field.set(new Map(field.value()).set(locale, ''));
    }
  }

  protected remove(locale: string): void {
    this.setValue(new Map([...(this.current() ?? [])].filter(([name]) => name !== locale)));
  }

  protected write(locale: string, text: string): void {
    const texts = new Map<string, string>(this.current()).set(locale, text);
    if (!this.keepsAll(![...texts.values()].some(Boolean))) this.setValue(texts);
  }
}
