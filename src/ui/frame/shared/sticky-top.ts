import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  Directive,
  ElementRef,
  inject,
  input,
  inputBinding,
  TemplateRef,
  viewChild,
} from '@angular/core';
import { AppRef, type HeightByLayout } from '../contract/layout';
import { AppSearchComponent } from './app-search';
import { FocusHelper } from './focus-helper';
import { TranslateTitlePipe } from './translate-title';

/** The header of an app that scrolls below it: name, search, and what the app itself puts there. */
@Component({
  selector: 'generic-sticky-top',
  imports: [AppSearchComponent, NgTemplateOutlet, TranslateTitlePipe],
  host: { class: 'line' },
  template: `
    @let title = app.titleInfo();
    @if ((showAppIcon() && title?.iconCssClass) || (showAppTitle() && title?.key)) {
      <h2 class="line title" (click)="search()?.start()">
        @if (showAppIcon() && title?.iconCssClass) {
          <i [class]="'icon ' + title?.iconCssClass" aria-hidden="true"></i>
        }
        @if (showAppTitle()) {
          <span class="cut">{{ title | translateTitle }}</span>
        }
      </h2>
    }
    @if (app.titleFunctions().supportsSearch) {
      <app-search [app]="app" [fixed]="fixedSearch() || app.viewPortInfo().small" />
    }
    <div class="line push"><ng-container [ngTemplateOutlet]="template()" /></div>
  `,
  styles: `
    :host { padding-inline: var(--space-4); background: var(--surface); }
  `,
})
export class GenericStickyTopComponent {
  readonly template = input.required<TemplateRef<unknown>>();
  readonly showAppTitle = input(false);
  readonly showAppIcon = input(false);
  readonly fixedSearch = input(false);

  protected readonly app = inject(AppRef);
  protected readonly search = viewChild(AppSearchComponent);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  focus(preferSearch: boolean): void {
    const search = this.search();
    if (preferSearch && search) search.start();
    else FocusHelper.focusWithinNodes(this.element);
  }
}

const defaultHeight = 50;

/** Makes a template the header of the app around it: `<ng-template sticky-top sticky-top-showAppTitle>`. */
@Directive({ selector: 'ng-template[sticky-top]' })
export class StickyTopDirective {
  readonly height = input(defaultHeight, { alias: 'sticky-top-height' });
  /** Also when printed, which otherwise leaves the header out. */
  readonly heightSmall = input<number>(undefined, { alias: 'sticky-top-height-small' });
  readonly showAppTitle = input(false, { alias: 'sticky-top-showAppTitle', transform: booleanAttribute });
  readonly showAppIcon = input(false, { alias: 'sticky-top-showAppIcon', transform: booleanAttribute });
  readonly fixedSearch = input(false, { alias: 'sticky-top-fixedSearch', transform: booleanAttribute });

  constructor() {
    const template = inject(TemplateRef);
    const heights = computed((): HeightByLayout => {
      const [wide, small] = [this.height(), this.heightSmall()];
      return { Large: wide, Medium: wide, Small: small ?? defaultHeight, Print: small };
    });
    inject(AppRef).setStickyTop({
      stickyType: GenericStickyTopComponent,
      stickyHeightByLayoutType: heights,
      bindings: [
        inputBinding('template', () => template),
        inputBinding('showAppTitle', this.showAppTitle),
        inputBinding('showAppIcon', this.showAppIcon),
        inputBinding('fixedSearch', this.fixedSearch),
      ],
    });
  }
}
