import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { openDropdown } from '#ui/frame/shared/dropdown';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { type CustomLayout, isValidLabel, layoutIcons } from './custom-layout';
import { CustomLayoutService } from './custom-layouts';

/** Names, replaces, sorts, hides and deletes one layout; without one, it keeps the window as it is now. */
@Component({
  selector: 'layout-editor',
  imports: [TooltipDirective, TranslatePipe],
  host: { class: 'stack' },
  template: `
    <div class="line">
      <button
        #picker
        class="btn btn-icon"
        type="button"
        [text-tooltip]="'custom-layout.icon-select' | translate"
        (click)="chooseIcon(picker)"
      >
        <i [class]="'icon ' + icon()" aria-hidden="true"></i>
      </button>
      @let label = (layout() ? 'custom-layout.name' : 'custom-layout.new') | translate;
      <input
        #field
        class="input grow"
        [attr.aria-label]="label"
        [placeholder]="label"
        [attr.aria-invalid]="name() !== '' && !valid()"
        [title]="name() === '' || valid() ? '' : ('custom-layout.invalid-name' | translate)"
        [value]="name()"
        (input)="name.set(field.value)"
        (change)="rename()"
        (keydown.enter)="saveCustomLayout()"
      />
      @if (!layout()) {
        <button class="btn" type="button" [disabled]="!valid()" (click)="saveCustomLayout()">{{ 'generic.save' | translate }}</button>
      }
    </div>
    @if (layout(); as kept) {
      <div class="line">
        <button
          class="btn btn-quiet"
          type="button"
          [text-tooltip]="'custom-layout.overwrite.description' | translate"
          (click)="layouts.overwrite(kept.label)"
        >
          {{ 'custom-layout.overwrite' | translate }}
        </button>
        <span class="grow"></span>
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [text-tooltip]="(kept.hidden ? 'custom-layout.show' : 'custom-layout.hide') | translate"
          (click)="layouts.change(kept.label, { hidden: !kept.hidden })"
        >
          <i [class]="'icon ' + (kept.hidden ? 'icon-eye-off' : 'icon-eye')" aria-hidden="true"></i>
        </button>
        @if (layouts.layouts().length > 1) {
          <button
            class="btn btn-icon btn-quiet"
            type="button"
            [disabled]="layouts.layouts()[0] === kept"
            [text-tooltip]="'custom-layout.up' | translate"
            (click)="layouts.move(kept.label, -1)"
          >
            <i class="icon icon-up" aria-hidden="true"></i>
          </button>
          <button
            class="btn btn-icon btn-quiet"
            type="button"
            [disabled]="layouts.layouts().at(-1) === kept"
            [text-tooltip]="'custom-layout.down' | translate"
            (click)="layouts.move(kept.label, 1)"
          >
            <i class="icon icon-down" aria-hidden="true"></i>
          </button>
        }
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [text-tooltip]="'generic.delete' | translate"
          (click)="deleting.set(true)"
        >
          <i class="icon icon-delete" aria-hidden="true"></i>
        </button>
      </div>
      @if (deleting()) {
        <div class="line" role="alert">
          <button class="btn btn-solid tone-danger grow" type="button" (click)="layouts.remove(kept.label)">
            {{ 'generic.confirmDelete' | translate }}
          </button>
          <button class="btn" type="button" (click)="deleting.set(false)">{{ 'generic.cancel' | translate }}</button>
        </div>
      }
    }
  `,
})
export class LayoutEditorComponent {
  readonly layout = input<CustomLayout>();

  protected readonly layouts = inject(CustomLayoutService);
  private readonly app = inject(AppRef);
  private readonly texts = inject(TranslateService);

  protected readonly name = linkedSignal(() => this.layout()?.label ?? '');
  protected readonly icon = linkedSignal(() => this.layout()?.icon ?? this.firstFreeIcon());
  protected readonly deleting = signal(false);
  protected readonly valid = computed(() => {
    const others = this.layouts.layouts().filter((other) => other !== this.layout());
    return isValidLabel(this.name(), others);
  });

  protected async chooseIcon(anchor: HTMLElement): Promise<void> {
    const chosen = await openDropdown(this.app, anchor, {
      name: this.texts.getTranslation('custom-layout.icon-select'),
      options: layoutIcons.map((icon) => ({
        value: icon,
        iconCssClass: icon,
        labelKey: `custom-layout.${icon}`,
      })),
      selectedOption: this.icon(),
      form: 'grid',
    });
    if (!chosen?.value) return;
    this.icon.set(chosen.value);
    const kept = this.layout();
    if (kept) await this.layouts.change(kept.label, { icon: chosen.value });
  }

  protected rename(): void {
    const kept = this.layout();
    if (kept && this.valid()) void this.layouts.change(kept.label, { label: this.name().trim() });
  }

  protected async saveCustomLayout(): Promise<void> {
    if (!this.layout() && (await this.layouts.saveCustomLayout(this.name(), this.icon()))) this.name.set('');
  }

  private firstFreeIcon(): string {
    const used = new Set(this.layouts.layouts().map(({ icon }) => icon));
    return layoutIcons.find((icon) => !used.has(icon)) ?? layoutIcons[0];
  }
}
