import { afterRenderEffect, Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { UnsavedSettings } from './unsaved-settings';

/** Says what is not saved yet, for as long as that is so, wherever it stands on the page. */
@Component({
  selector: 'unsaved-bar',
  imports: [TranslatePipe],
  host: { class: 'line' },
  template: `
    @if (names(); as names) {
      <span class="grow" role="status">{{ 'settings.unsaved' | translate: names }}</span>
      <button class="btn" type="button" [disabled]="isSaving()" (click)="undo()">
        {{ 'form.discard.confirm' | translate }}
      </button>
      <button
        class="btn btn-solid"
        type="button"
        [attr.aria-busy]="isSaving()"
        [disabled]="isSaving()"
        (click)="save()"
      >
        {{ 'generic.save' | translate }}
      </button>
    }
  `,
  styles: `
    :host {
      padding: var(--space-3) var(--space-5);
      border-top: 1px solid var(--border);
      background: var(--surface);
    }
    :host:empty { display: none; }
    .grow { font-weight: var(--weight-strong); }
    .btn { flex: none; }
  `,
})
export class UnsavedBarComponent {
  /** 0 for the user. */
  readonly personId = input(0);

  private readonly unsaved = inject(UnsavedSettings);
  protected readonly names = computed(() => this.unsaved.namesOf(this.personId()));
  protected readonly isSaving = computed(() =>
    this.unsaved.of(this.personId()).some((input) => input.isSaving()),
  );

  constructor() {
    // Nobody has to look for the field in which they are typing.
    afterRenderEffect(() => {
      if (this.names()) document.activeElement?.scrollIntoView({ block: 'nearest' });
    });
  }

  protected save(): void {
    void this.unsaved.save(this.unsaved.of(this.personId()));
  }

  protected undo(): void {
    for (const input of this.unsaved.of(this.personId())) input.undo();
  }
}
