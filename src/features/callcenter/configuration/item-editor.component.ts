import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { TranslatePipe } from '#ui/widgets/translate';
import { TypedNumberDirective } from '#ui/widgets/typed-number';
import { type BoxContent, boxContents, type CcConfigItem, itemErrors } from '../model/items';
import { localTimeZone, type TimeWindow } from '../model/time-window';
import { ChooseComponent } from './choose.component';
import { CcConfigDateRangeComponent } from './config-date-range.component';
import { type ChosenKind, itemFields } from './fields';

/** The settings of one box. */
@Component({
  selector: 'cc-item-editor',
  imports: [
    CcConfigDateRangeComponent,
    ChooseComponent,
    NgTemplateOutlet,
    TranslatePipe,
    TypedNumberDirective,
  ],
  templateUrl: './item-editor.component.html',
  styles: `
    :host { display: grid; gap: var(--space-3); }
    .line { flex-wrap: wrap; align-items: end; --gap: var(--space-3); }
    .number { max-width: 10rem; }
  `,
})
export class ItemEditorComponent {
  readonly item = input.required<CcConfigItem>();
  readonly itemChange = output<CcConfigItem>();

  private readonly texts = inject(TranslateService);
  protected readonly contents = boxContents;
  protected readonly boxes = ['box1', 'box2'] as const;
  protected readonly errors = computed(() => itemErrors(this.item()));

  private readonly fields = computed(() => itemFields[this.item().type]);
  private readonly values = computed(() => this.item() as unknown as Readonly<Record<string, unknown>>);
  protected readonly lists = computed(() =>
    Object.entries(this.fields().lists ?? {}).map(([name, kind]) => ({
      name,
      kind: kind as ChosenKind,
      ids: this.values()[name] as readonly number[],
    })),
  );
  protected readonly flags = computed(() =>
    (this.fields().flags ?? []).map((name) => ({
      name: name as string,
      value: this.values()[name] === true,
    })),
  );
  protected readonly numbers = computed(() =>
    (this.fields().numbers ?? []).map(({ name, factor = 1, unit }) => ({
      name: name as string,
      factor,
      unit,
      value: Number(this.values()[name]) / factor || 0,
    })),
  );
  protected readonly window = computed(() => {
    const item = this.item();
    return item.type === 'Route' || item.type === 'Routes' ? (item as TimeWindow) : undefined;
  });
  /** Hours mean something else where the clocks are different. */
  protected readonly otherTimeZone = computed(() => {
    const zone = this.window()?.timeZone;
    return zone && zone !== localTimeZone() ? zone : undefined;
  });

  protected readonly labelOf = (name: string) =>
    this.texts.getTranslation(`app.callcenter.config.field.${name}`);

  protected set(changes: object): void {
    this.itemChange.emit({ ...this.item(), ...changes });
  }

  protected setField(name: string, value: unknown): void {
    this.set({ [name]: value });
  }

  protected setNumber(name: string, text: string, factor: number): void {
    this.setField(name, Math.round(Math.max(0, Number(text) || 0) * factor));
  }

  protected toggle(box: 'box1' | 'box2', content: BoxContent): void {
    const item = this.item();
    if (item.type !== 'Route') return;
    const chosen = new Set(item[box]);
    if (!chosen.delete(content)) chosen.add(content);
    this.set({ [box]: boxContents.filter((name) => chosen.has(name)) });
  }
}
