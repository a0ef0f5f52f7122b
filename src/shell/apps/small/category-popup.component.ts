import { Component, inject } from '@angular/core';
import { EventDispatcher } from '#foundation/contract/events';
import { AppRef } from '#ui/frame/contract/layout';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { TranslatePipe } from '#ui/widgets/translate';

export interface CategorySettings {
  /** Keys of texts, or with `customLabels` the texts themselves. */
  readonly categories: readonly string[];
  readonly customLabels?: boolean;
}

/** Stays open after a choice: whoever opened it decides when it is done. */
@Component({
  selector: 'category-popup',
  imports: [KeyListDirective, KeyListItemDirective, TranslatePipe],
  template: `
    <div class="menu" role="menu" ui-key-list>
      @for (category of app.appSettings().categories; track category) {
        <button class="menu-item" type="button" role="menuitem" ui-key-item (click)="onActiveCategory.trigger(category)">
          {{ app.appSettings().customLabels ? category : (category | translate) }}
        </button>
      }
    </div>
  `,
})
export class CategoryPopupComponent {
  readonly onActiveCategory = new EventDispatcher<string>();
  protected readonly app: AppRef<CategorySettings> = inject(AppRef);

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{ width: 200 }] });
  }
}
