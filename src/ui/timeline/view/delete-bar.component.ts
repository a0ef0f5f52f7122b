import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '../../widgets/translate';
import { Deletion } from './deletion';

/** Says what is about to be deleted, and for whom. */
@Component({
  selector: 'timeline-delete-bar',
  imports: [TranslatePipe],
  host: { class: 'line', role: 'toolbar' },
  template: `
    <span class="grow" role="status">
      {{ 'timeline.delete.chosen' | translate: deletion.messages().length : deletion.calls().length }}
    </span>
    <button type="button" class="btn" (click)="deletion.cancel()">{{ 'generic.cancel' | translate }}</button>
    <button type="button" class="btn" [disabled]="!canDelete()" (click)="deletion.delete(false)">
      {{ 'timeline.delete.forMe' | translate }}
    </button>
    @if (deletion.messages().length) {
      <button type="button" class="btn btn-solid tone-danger" [disabled]="!canDelete()" (click)="deletion.delete(true)">
        {{ 'timeline.delete.forAll' | translate }}
      </button>
    }
  `,
  styles: `
    :host {
      flex-wrap: wrap;
      padding: var(--space-2) var(--space-3);
      border-radius: var(--radius-m);
      background: var(--surface-raised);
      box-shadow: var(--shadow-popup);
    }
  `,
})
export class DeleteBarComponent {
  protected readonly deletion = inject(Deletion);
  protected readonly canDelete = computed(
    () => !this.deletion.processing() && this.deletion.messages().length + this.deletion.calls().length > 0,
  );
}
