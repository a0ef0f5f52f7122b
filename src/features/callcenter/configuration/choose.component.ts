import { Component, computed, inject, input, model, signal, viewChild } from '@angular/core';
import { catchError, from, map, type Observable, of } from 'rxjs';
import { ContactClientService, GroupClientService, RouteClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/contract/entities';
import { ContactRequest } from '#api/messages/contact-requests';
import { injectNamesById } from '#features/calls/shared/names-by-id';
import { latestOf } from '#ui/frame/contract/signals';
import { type Choice, ComboboxComponent } from '#ui/widgets/combobox';
import { TranslatePipe } from '#ui/widgets/translate';
import { asRecord } from '../model/read-json';
import type { ChosenKind } from './fields';

const shown = 30;

function choiceOf(entity: unknown): Choice<number> {
  const { id, name, firstName, lastName } = asRecord(entity);
  return { value: Number(id), label: String(name ?? [firstName, lastName].filter(Boolean).join(' ')) };
}

/** Lines, groups or people, found by their names. */
@Component({
  selector: 'cc-choose',
  imports: [ComboboxComponent, TranslatePipe],
  host: { class: 'field' },
  template: `
    <span class="label">{{ label() }}</span>
    @if (ids().length) {
      <div class="line">
        @for (choice of chosen(); track choice.value) {
          <button type="button" class="chip" [disabled]="disabled()" [title]="'generic.delete' | translate" (click)="remove(choice.value)">
            {{ choice.label }}
            @if (!disabled()) { <i class="icon icon-close" aria-hidden="true"></i> }
          </button>
        }
      </div>
    }
    @if (!disabled()) {
      <ui-combobox
        [searchedFor]="found()?.term ?? ''"
        [label]="label()"
        [placeholder]="'app.callcenter.config.search' | translate"
        [choices]="found()?.choices ?? []"
        (typed)="term.set($event)"
        (valueChange)="add($event)"
      />
    }
  `,
  styles: '.line { flex-wrap: wrap; --gap: var(--space-1); }',
})
export class ChooseComponent {
  readonly kind = input.required<ChosenKind>();
  readonly label = input.required<string>();
  readonly single = input(false);
  readonly disabled = input(false);
  readonly ids = model.required<readonly number[]>();

  private readonly api = inject(ApiClientService);
  private readonly clients = {
    Route: new RouteClientService(this.api),
    Group: new GroupClientService(this.api),
    Contact: new ContactClientService(this.api),
  };
  protected readonly term = signal('');
  private readonly field = viewChild.required<ComboboxComponent<number>>(ComboboxComponent);

  protected readonly found = latestOf(() => {
    const term = this.term();
    const answers = this.read({ searchQuery: term, maxResults: shown });
    return answers.pipe(map((choices) => ({ term, choices })));
  });
  private readonly nameOf = injectNamesById(() => this.ids().map((id) => ({ type: this.kind(), id })));
  protected readonly chosen = computed(() =>
    this.ids().map((value) => ({ value, label: this.nameOf({ type: this.kind(), id: value }) || '…' })),
  );

  protected add(id: number | undefined): void {
    if (!id) return;
    this.ids.update((ids) => (this.single() ? [id] : [...new Set([...ids, id])]));
    // Ready for the next one.
    this.field().value.set(undefined);
    this.term.set('');
  }

  protected remove(id: number): void {
    this.ids.update((ids) => ids.filter((other) => other !== id));
  }

  private read(
    fields: Parameters<typeof DaoQueryRequest.of<DaoQueryRequest>>[0],
  ): Observable<Choice<number>[]> {
    // Companies are contacts as well.
    const request = this.kind() === 'Contact' ? ContactRequest.of({ mode: 'Person' }) : undefined;
    // Whatever is chosen has its name at once.
    const query = DaoQueryRequest.of({ ...fields, request, queryEntityDisplays: true });
    return from(this.clients[this.kind()].query(query)).pipe(
      map(({ full = [] }) => full.map(choiceOf)),
      catchError(() => of([])),
    );
  }
}
