import { Component, inject, signal } from '@angular/core';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { CustomLayout } from './custom-layout';
import { CustomLayoutService } from './custom-layouts';
import { LayoutEditorComponent } from './layout-editor.component';
import type { Preset } from './presets';

/** The user's own arrangements of the window: one click brings each of them back. */
@Component({
  selector: 'layout-list',
  imports: [LayoutEditorComponent, TooltipDirective, TranslatePipe],
  host: { class: 'stack' },
  template: `
    <div class="line">
      <h2 class="title grow">{{ 'custom-layout.title' | translate }}</h2>
      @if (layouts.layouts().length) {
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [attr.aria-pressed]="editing()"
          [text-tooltip]="'generic.edit' | translate"
          (click)="editing.set(!editing())"
        >
          <i class="icon icon-edit" aria-hidden="true"></i>
        </button>
      }
    </div>
    @if (!editing()) {
      @for (preset of layouts.offeredPresets(); track preset.label) {
        <button class="menu-item" type="button" (click)="openPreset(preset)">
          <i [class]="'icon ' + preset.iconCssClass" aria-hidden="true"></i>
          <span class="cut">{{ preset.label | translate }}</span>
        </button>
      }
    }
    @for (layout of layouts.layouts(); track layout.label) {
      @if (editing()) {
        <layout-editor [layout]="layout" />
      } @else if (!layout.hidden) {
        <button
          class="menu-item"
          type="button"
          [attr.aria-current]="layouts.current() === layout || null"
          (click)="open(layout)"
        >
          <i [class]="'icon ' + layout.icon" aria-hidden="true"></i>
          <span class="cut">{{ layout.label }}</span>
        </button>
      }
    }
    <layout-editor />
  `,
  styles: '.title { padding-inline: var(--space-2); }',
})
export class LayoutListComponent {
  protected readonly layouts = inject(CustomLayoutService);
  protected readonly editing = signal(false);

  protected openPreset(preset: Preset): void {
    void this.layouts.openPreset(preset);
  }

  protected open(layout: CustomLayout): void {
    void this.layouts.open(layout);
  }
}
