import { Component, computed, inject, input, resource } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/messages/data-access';
import type { AnyEntity, EntityService } from '#ui/forms/contract/entity-screen';
import { FormFieldBase } from '#ui/forms/fields/form-field';
import { TextEditComponent } from '#ui/forms/fields/text-edit.component';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';

/** Who refers to such a thing already, and how. */
export interface Reference {
  /** Under which the server names the thing. */
  readonly className: string;
  readonly service: EntityService;
  /** Where the number comes along; the usual one, unless given. */
  readonly fieldList?: string;
  readonly idOf: (row: AnyEntity) => number | undefined;
}

const mostRows = 1000;

/** Something of which the server has no list: offered are those that others refer to, and a number says any other. */
@Component({
  selector: 'referred-number',
  imports: [TextEditComponent],
  template: `
    @if (editing() || current()) {
      <text-edit
        [label]="labelText()"
        [modify]="editing()"
        [nullable]="isNullable()"
        [disabled]="isDisabled()"
        [externalErrors]="state()?.errors()"
        [suggestions]="suggestions()"
        [value]="textOf(current())"
        (valueChange)="write($event)"
      />
    }
  `,
})
export class ReferredNumberComponent extends FormFieldBase<number> {
  readonly reference = input.required<Reference>();
  private readonly api = inject(ApiClientService);
  private readonly displays = inject(EntityDisplayService);

  private readonly known = resource({
    params: () => (this.editing() ? this.reference() : undefined),
    loader: async ({ params: { fieldList = 'ApiList', idOf, service } }) => {
      const request = DaoQueryRequest.of({
        fieldList: [fieldList],
        maxResults: mostRows,
        queryEntityDisplays: true,
      });
      const { full = [] } = await new service(this.api).query(request);
      return [...new Set(full.map(idOf))].filter((id) => id !== undefined && id > 0) as number[];
    },
  });
  protected readonly suggestions = computed(() =>
    this.known.hasValue() ? this.known.value().map((id) => this.textOf(id)) : [],
  );

  /** Begins with the number, which is what counts. */
  override textOf(id: number | undefined): string {
    if (!id) return '';
    const name = this.displays.get(this.reference().className, id)?.fullDisplay;
    return name ? `${id} ${name}` : `${id}`;
  }

  protected write(value: unknown): void {
    const text = String(value ?? '').trim();
    const [digits] = /^\d+/.exec(text) ?? [];
    if (text && !digits) this.refuse({ notANumber: true });
    else this.setValue(digits ? Number(digits) : undefined);
  }
}
