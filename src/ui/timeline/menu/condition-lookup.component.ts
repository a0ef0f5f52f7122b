import { Component, computed, inject, input, output, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { catchError, debounceTime, distinctUntilChanged, of, switchMap } from 'rxjs';
import { ContactClientService, GroupClientService } from '../../../api/clients/entities';
import { ApiClientService } from '../../../api/contract/api-client';
import { DaoQueryRequest } from '../../../api/contract/entities';
import { ContactRequest } from '../../../api/messages/contact-requests';
import { Company, type Contact, Person } from '../../../api/messages/contacts';
import { EntityDisplayService } from '../../people/contract/entity-display';
import { SettingComponent } from '../../settings/shared/setting.component';
import { type Choice, ComboboxComponent } from '../../widgets/combobox';
import { TranslatePipe } from '../../widgets/translate';

export type LookupKind = 'Person' | 'Company' | 'Group';

const typingMsecs = 250;
const maxResults = 8;
/** Takes the condition away. */
const anybody = 0;

/** One person, company or group out of many, found by name. */
@Component({
  selector: 'condition-lookup',
  imports: [ComboboxComponent, SettingComponent, TranslatePipe],
  template: `
    <ui-setting [label]="label()">
      <ui-combobox
        [searched]="true"
        [label]="label() | translate"
        [placeholder]="'generic.all' | translate"
        [choices]="choices()"
        [value]="chosenId()"
        (valueChange)="chosen.emit($event || undefined)"
        (typed)="term.set($event)"
      />
    </ui-setting>
  `,
  styles: 'ui-combobox { width: 15rem; }',
})
export class ConditionLookupComponent {
  /** The key of a text. */
  readonly label = input.required<string>();
  readonly kind = input.required<LookupKind>();
  readonly chosenId = input<number>();
  readonly chosen = output<number | undefined>();

  private readonly api = inject(ApiClientService);
  private readonly displays = inject(EntityDisplayService);
  protected readonly term = signal('');
  private readonly found = toSignal(
    toObservable(this.term).pipe(
      debounceTime(typingMsecs),
      distinctUntilChanged(),
      switchMap((term) => this.search(term)),
      // A list that can't be had offers what is known.
      catchError(() => of([])),
    ),
    { initialValue: [] },
  );

  protected readonly choices = computed((): readonly Choice<number>[] => {
    const [found, id] = [this.found(), this.chosenId()];
    const present =
      id && !found.some(({ value }) => value === id) ? [{ value: id, label: this.nameOf(id) }] : [];
    return [...(id ? [{ value: anybody, label: '–' }] : []), ...present, ...found];
  });

  private nameOf(id: number): string {
    const type = this.kind() === 'Group' ? 'Group' : 'Contact';
    return this.displays.get(type, id)?.fullDisplay ?? String(id);
  }

  private async search(searchQuery: string): Promise<readonly Choice<number>[]> {
    const kind = this.kind();
    if (kind === 'Group') {
      const { full = [] } = await new GroupClientService(this.api).query(
        DaoQueryRequest.of({ searchQuery, maxResults }),
      );
      return (full as unknown as readonly { id: number; name?: string }[]).map(({ id, name = '' }) => ({
        value: id,
        label: name,
      }));
    }
    const request = ContactRequest.of({ mode: kind });
    const { full = [] } = await new ContactClientService(this.api).query(
      DaoQueryRequest.of({ request, searchQuery, maxResults }),
    );
    return (full as unknown as readonly Contact[]).map((contact) => ({
      value: contact.id,
      label: labelOf(contact),
    }));
  }
}

function labelOf(contact: Contact): string {
  if (contact instanceof Person) return [contact.firstName, contact.lastName].filter(Boolean).join(' ');
  return contact instanceof Company ? (contact.name ?? '') : '';
}
