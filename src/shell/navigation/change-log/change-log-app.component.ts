import { Component, computed, inject, signal } from '@angular/core';
import { map } from 'rxjs';
import { ChangeLogEntryClientService } from '#api/clients/entities';
import { ApiClientService, askAgain } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { ChangeLogEntry, ChangeLogEntryRequest, type ChangeScope } from '#api/messages/client-updates';
import { DaoQueryRequest, OrderField } from '#api/messages/data-access';
import { environment } from '#foundation/contract/client';
import { toggled } from '#foundation/contract/helpers';
import { TranslateService } from '#foundation/contract/texts';
import { fold, searchable } from '#foundation/search';
import { ErrorDisplayComponent } from '#ui/forms/fields/error-display.component';
import { AppRef } from '#ui/frame/contract/layout';
import { latestOf } from '#ui/frame/contract/signals';
import { AppSearchComponent } from '#ui/frame/shared/app-search';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { pageUrl } from '#ui/frame/shared/web-page';
import { TranslatePipe } from '#ui/widgets/translate';
import { aboutApp } from '../../areas/apps';
import type { ChangeLogAppSettings } from '../apps';

/** Nobody reads further back. */
const maxResults = 500;

/** What has changed in the product, the newest first. */
@Component({
  selector: 'change-log',
  imports: [AppSearchComponent, ErrorDisplayComponent, PopupAnchorDirective, TranslatePipe],
  template: `
    @if (!app.viewPortInfo().small) {
      <app-search [app]="app" [fixed]="true" />
    }
    <div class="line filters">
      @if (scopes().length > 1 || app.appSettings().filterScope?.length) {
        @for (scope of scopes(); track scope) {
          <button class="btn" type="button" [attr.aria-pressed]="isChosen(scope)" (click)="toggle(scope)">
            {{ 'ChangeScope.' + scope | translate }}
          </button>
        }
      }
      <button class="btn" type="button" [attr.aria-pressed]="!!filterClientVersion()" (click)="toggleVersion()">
        {{ 'app.changeLogEntry.inYourVersion' | translate }}
      </button>
      <button class="link push" type="button" [clickPopup]="about">
        {{ 'app.changeLogEntry.yourClientVersion' | translate: version }}
      </button>
    </div>
    @for (change of shown(); track change.id) {
      <article>
        <h3 class="title">{{ change.title }}</h3>
        <p class="caption muted">{{ change.about }}</p>
        <p>{{ change.description }}</p>
      </article>
    } @empty {
      @if (!all() && failure(); as reason) {
        <error-display asksAgain [reason]="reason" />
      } @else {
        <p class="empty muted" role="status">{{ (all() ? 'generic.noResults' : 'generic.loading') | translate }}</p>
      }
    }
    <a class="link" [href]="licences" target="_blank" rel="noopener noreferrer">
      {{ 'app.changeLogEntry.licences' | translate }}
    </a>
  `,
  styles: `
    :host { padding: var(--space-4); }
    app-search { display: block; max-width: 23rem; margin-bottom: var(--space-3); }
    .filters { flex-wrap: wrap; }
    article { padding: var(--space-4) 0; max-width: 44rem; }
    article + article { border-top: 1px solid var(--border); }
    .caption { margin-block: var(--space-1) var(--space-2); }
  `,
})
export class ChangeLogAppComponent {
  protected readonly app: AppRef<ChangeLogAppSettings> = inject(AppRef);
  private readonly texts = inject(TranslateService);

  protected readonly version = environment.version;
  protected readonly licences = pageUrl('3rdpartylicenses.txt', inject(LoginService).baseUrl).href;
  protected readonly about = { info: () => ({ type: aboutApp, subId: 'about' }) };

  protected readonly filterClientVersion = computed(() => this.app.appSettings().filterClientVersion);
  private readonly api = inject(ApiClientService);
  /** Why nothing can be shown yet. */
  protected readonly failure = signal<unknown>(undefined);
  protected readonly all = latestOf(() => {
    this.failure.set(undefined);
    return observeChanges(this.api, this.filterClientVersion()).pipe(
      askAgain((error) => this.failure.set(error)),
    );
  });
  protected readonly scopes = computed(() => {
    // What was chosen can be given up again, also when nothing of it is left.
    const { filterScope = [] } = this.app.appSettings();
    return [...new Set([...filterScope, ...(this.all() ?? []).map(({ scope }) => scope)])].toSorted();
  });
  protected readonly shown = computed(() => {
    const wanted = fold(this.app.searchTerm().trim());
    const { filterScope = [] } = this.app.appSettings();
    return (this.all() ?? [])
      .filter(({ scope }) => !filterScope.length || filterScope.includes(scope))
      .map((change) => this.describe(change))
      .filter(({ title, description, about }) =>
        [title, description, about].some((text) => searchable(text).includes(wanted)),
      );
  });

  constructor() {
    this.app.setTitle('app.changeLogEntry', undefined, 'icon-changes');
    this.app.setTitleFunctions({ supportsSearch: true });
  }

  protected isChosen(scope: ChangeScope): boolean {
    return !!this.app.appSettings().filterScope?.includes(scope);
  }

  protected toggle(scope: ChangeScope): void {
    this.app.appSettings.update(({ filterScope = [], ...others }) => ({
      ...others,
      filterScope: toggled(filterScope, scope),
    }));
  }

  /** Servers tell of changes that some of their users have yet to get. */
  protected toggleVersion(): void {
    this.app.appSettings.update((settings) => ({
      ...settings,
      filterClientVersion: settings.filterClientVersion ? undefined : this.version,
    }));
  }

  private describe({ id, date, titles, descriptions, frontendVersion, scope }: ChangeLogEntry) {
    const day = date?.toLocaleDateString(this.texts.getUsedLocale(), { dateStyle: 'long' });
    const where = this.texts.getTranslation(`ChangeScope.${scope}`);
    const about = [day, frontendVersion, where].filter(Boolean).join(' · ');
    return { id, title: titles ?? '', description: descriptions ?? '', about };
  }
}

function observeChanges(api: ApiClientService, supportsClientVersion?: string) {
  const changes = new ChangeLogEntryClientService(api);
  const request = DaoQueryRequest.of({
    request: ChangeLogEntryRequest.of({ supportsClientVersion }),
    fieldList: ['ApiList'],
    orderFields: [OrderField.of({ name: 'date', desc: true })],
    maxResults,
  });
  return api.permanentSubscription(() =>
    changes
      .observeQuery(request)
      .pipe(map(({ full }) => (full ?? []).filter((entry) => entry instanceof ChangeLogEntry))),
  );
}
