import { Component, inject, input } from '@angular/core';
import { openDropdown } from '#ui/frame/shared/dropdown';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { ListController } from '../data/list-controller';
import type { TableColumn } from '../table/columns';
import { EntityScreenContext } from './screen-context';

/** Stands in for the titles of the columns, where a list is too narrow to have any. */
@Component({
  selector: 'sort-button',
  imports: [TooltipDirective, TranslatePipe],
  template: `
    <button
      #button
      class="btn btn-icon btn-quiet"
      type="button"
      [text-tooltip]="'list.sort' | translate"
      (click)="choose(button)"
    >
      <i class="icon icon-sort" aria-hidden="true"></i>
    </button>
  `,
  styles: `
    :host { display: none; }
    @container (width <= 420px) { :host { display: block; } }
  `,
})
export class SortButtonComponent {
  readonly columns = input.required<readonly TableColumn[]>();
  readonly controller = input.required<ListController>();

  private readonly context = inject(EntityScreenContext);

  protected async choose(anchor: HTMLElement): Promise<void> {
    const { orderDescending, orderField: selected } = this.controller().order();
    const options = this.columns().flatMap(({ label, orderField: value }) => {
      if (!value) return [];
      const iconCssClass = value === selected ? `icon-${orderDescending ? 'down' : 'up'}` : undefined;
      return { value, label, iconCssClass };
    });
    const name = this.context.words.texts.getTranslation('list.sort');
    const choice = await openDropdown(this.context.app, anchor, { name, options, selectedOption: selected });
    if (choice?.value) this.controller().orderBy(choice.value);
  }
}
