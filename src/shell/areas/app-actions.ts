import { Component, computed, input } from '@angular/core';
import type { AppRef } from '#ui/frame/contract/layout';
import { AppSearchComponent } from '#ui/frame/shared/app-search';
import { GenericStickyTopComponent } from '#ui/frame/shared/sticky-top';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';

/** What an app offers beside its name. */
@Component({
  selector: 'app-actions',
  imports: [AppSearchComponent, TooltipDirective, TranslatePipe],
  host: { class: 'line', '[class.grow]': 'app().searchActive()' },
  template: `
    @for (button of app().additionalButtons(); track button.titleKey) {
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        [text-tooltip]="button.titleKey | translate"
        (click)="button.click($event)"
      >
        <i [class]="'icon ' + button.iconCssClass" aria-hidden="true"></i>
      </button>
    }
    @if (hasSearch()) {
      <app-search [app]="app()" />
    }
    @if (app().menuInfo(); as menu) {
      <button
        #anchor
        class="btn btn-icon btn-quiet"
        [attr.data-count]="menu.menuFilterCount() || null"
        type="button"
        [attr.tour-step]="app().appType.name + '.filter'"
        [text-tooltip]="(menu.menuIcon === 'Filter' ? 'generic.filters' : 'app.menu') | translate"
        [attr.aria-expanded]="menu.menuActive()"
        [attr.aria-pressed]="menu.menuIcon === 'Filter' ? menu.menuFilterActive() : null"
        (click)="menu.toggle(anchor)"
      >
        <i [class]="'icon icon-' + (menu.menuIcon === 'Filter' ? 'filter' : 'more')" aria-hidden="true"></i>
      </button>
    }
    @if (app().titleFunctions().create; as create) {
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        [attr.tour-step]="app().appType.name + '.create'"
        [text-tooltip]="'generic.add' | translate"
        (click)="create()"
      >
        <i class="icon icon-plus" aria-hidden="true"></i>
      </button>
    }
  `,
  styles: ':host { --gap: 0; }',
})
export class AppActionsComponent {
  readonly app = input.required<AppRef>();

  /** Unless it stands in the app's own header. */
  protected readonly hasSearch = computed(() => {
    const header = this.app().stickyTop()?.stickyType;
    return !!this.app().titleFunctions().supportsSearch && header !== GenericStickyTopComponent;
  });
}
