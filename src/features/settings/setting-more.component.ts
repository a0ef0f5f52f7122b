import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { SettingsPage } from './contract/settings-app';

/** Settings that few people need. They open on demand, and whenever a search may have found something there. */
@Component({
  selector: 'setting-more',
  imports: [TranslatePipe],
  host: { class: 'settings' },
  template: `
    <div [hidden]="!isOpen()"><ng-content /></div>
    @if (!searches()) {
      <button class="btn btn-quiet flush" type="button" [attr.aria-expanded]="isOpen()" (click)="wanted.set(!wanted())">
        {{ (wanted() ? 'unified-settings.extended.hide' : 'unified-settings.extended.show') | translate }}
      </button>
    }
  `,
  styles: `
    .btn { margin-block: var(--space-1); }
    @media print {
      div[hidden] { display: block !important; }
      .btn { display: none; }
    }
  `,
})
export class SettingMoreComponent {
  private readonly page = inject(SettingsPage, { optional: true });
  protected readonly wanted = signal(false);
  protected readonly searches = computed(() => !!this.page?.searchTerm());
  protected readonly isOpen = computed(() => this.wanted() || this.searches());
}
