import { Component, computed, type ElementRef, effect, inject, signal, viewChild } from '@angular/core';
import { ContactClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { Company, Person } from '#api/messages/contacts';
import { DaoQueryRequest, DaoUpdateRequest, DaoUpdateResponse } from '#api/messages/data-access';
import { RejectionReason } from '#foundation/contract/errors';
import { TranslateService, textIfKnown } from '#foundation/contract/texts';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { AppRef } from '#ui/frame/contract/layout';
import { latestOf } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { AvatarPictureComponent } from '#ui/widgets/avatar';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { GenericSearchComponent } from '#ui/widgets/search';
import { TranslatePipe } from '#ui/widgets/translate';
import type { AddToContactSettings } from '../contract/apps';
import { VcardService } from '../contract/vcards';
import { describeResult } from '../search/describe-result';
import { injectFailedLater } from '../shared/failed-later';
import { injectOutsideCompany } from '../shared/outside-company';
import { searchAsTyped } from '../shared/search-as-typed';
import { firstFreePlace, type NumberPlace, numberAt, placesOf, withNumber } from './number-places';

const taken = RejectionReason.internal('Another number is there by now');

/** Keeps a number with somebody who is in the address book already. */
@Component({
  selector: 'add-to-contact',
  imports: [
    AvatarPictureComponent,
    KeyListDirective,
    KeyListItemDirective,
    GenericSearchComponent,
    TranslatePipe,
  ],
  templateUrl: './add-to-contact.component.html',
  styles: ':host { display: grid; gap: var(--space-3); padding: 0 var(--space-4) var(--space-4); }',
})
export class AddToContactComponent {
  protected readonly app = inject<AppRef<AddToContactSettings>>(AppRef);
  private readonly texts = inject(TranslateService);
  private readonly displays = inject(EntityDisplayService);
  private readonly companyOf = injectOutsideCompany();
  private readonly contacts = new ContactClientService(inject(ApiClientService));
  private readonly cards = inject(VcardService);
  private readonly failedLater = injectFailedLater();

  protected readonly number = this.app.appSettings().phoneNumber;
  protected readonly term = signal('');
  protected readonly selectedContact = signal<Person | Company | undefined>(undefined);
  protected readonly selectedField = signal<NumberPlace | undefined>(undefined);
  private readonly fieldList = viewChild<ElementRef<HTMLElement>>('list');
  protected readonly saved = signal(false);
  protected readonly request = injectRequest();
  /** Why the number was not kept. */
  protected readonly problem = signal('');

  protected readonly found = searchAsTyped(
    () => this.term().trim(),
    async (searchQuery) => {
      const request = DaoQueryRequest.of({
        searchQuery,
        maxResults: 8,
        fieldList: ['ApiDetails'],
        queryEntityDisplays: true,
      });
      const { full = [] } = await this.contacts.query(request);
      return full.map((item) => ({
        item: item as Person | Company,
        ...describeResult('Contact', item, this.companyOf),
      }));
    },
  );
  protected readonly name = computed(() => describeResult('Contact', this.selectedContact() ?? {}).name);
  protected readonly isCompany = computed(() => this.selectedContact() instanceof Company);
  /** Where the person works. */
  protected readonly company = latestOf(() => {
    const contact = this.selectedContact();
    const id = contact instanceof Person ? contact.companyId : 0;
    return id ? this.displays.observeById('Company', id) : undefined;
  });
  protected readonly numberOptions = computed(() => placesOf(this.selectedContact()));

  constructor() {
    this.app.setTitle('app.addToContact.title', this.number, 'icon-person');
    this.app.setLayoutingPreferences({ sizes: [{ width: 375 }], forcePopupFullscreen: true });
    // The result that was chosen goes, and the keyboard with it.
    effect(() => this.fieldList()?.nativeElement.focus());
  }

  protected choose(contact: Person | Company): void {
    this.selectedContact.set(contact);
    this.selectedField.set(firstFreePlace(contact));
    this.problem.set('');
  }

  protected async save(event: Event): Promise<void> {
    event.preventDefault();
    const contact = this.selectedContact();
    const place = this.selectedField();
    if (!contact || !place) return;
    this.problem.set('');
    const update = DaoUpdateRequest.of({
      requestType: 'Update',
      ids: [contact.id],
      updateData: withNumber(contact, place, this.number),
      updateFields: [`${place.address}.${place.field}`],
    });
    const saved = await this.request.run(
      async () => {
        if (await this.isTaken(contact, place)) throw taken;
        const answer = await this.contacts.update(update);
        if (answer.globalErrors || answer.fieldErrors?.size) throw answer;
        this.cards.refresh(contact.id);
      },
      (reason) => {
        this.problem.set(this.textOf(reason));
        this.failedLater(undefined, { key: 'people.addToContact.failed' });
      },
    );
    this.saved.set(saved);
  }

  /** Whether somebody else has written another number there meanwhile; the form shows it then. */
  private async isTaken(contact: Person | Company, place: NumberPlace): Promise<boolean> {
    const query = DaoQueryRequest.of({ ids: [contact.id], maxResults: 1, fieldList: ['ApiDetails'] });
    const [latest] = (await this.contacts.query(query)).full ?? [];
    // It may be there already, when only the answer was lost.
    const usual = [numberAt(contact, place), this.number];
    if (!latest || usual.includes(numberAt(latest as Person | Company, place))) return false;
    this.choose(latest as Person | Company);
    return true;
  }

  private textOf(reason: unknown): string {
    if (reason === taken) return this.texts.getTranslation('people.addToContact.taken');
    const { globalErrors, fieldErrors } = reason instanceof DaoUpdateResponse ? reason : {};
    const ofFields = [...(fieldErrors?.values() ?? [])].flatMap((entity) => [
      ...(entity?.fieldErrors?.values() ?? []),
    ]);
    const [error] = [globalErrors, ...ofFields].flatMap((one) => one?.errors ?? []);
    return (
      textIfKnown(this.texts, `validationError.${error?.message}`, error?.errorArgs) ??
      this.texts.getTranslation('people.addToContact.failed')
    );
  }
}
