import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { AddressBookActionClientService } from '#api/clients/organisation';
import { ApiClientService } from '#api/contract/api-client';
import {
  type AddressBook,
  AddressBookActionRequest,
  type AddressBookDeleteInfoResponse,
} from '#api/messages/address-books';
import { EqualityHelper } from '#foundation/contract/equality';
import { TranslateService } from '#foundation/contract/texts';
import { DateHelper } from '#foundation/format/dates';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { DateTimeEditComponent } from '#ui/forms/fields/date-time-edit.component';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { RightsService } from '#ui/frame/contract/rights';
import { latestOf } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';

const formatted = (date: Date | undefined) => (date ? DateHelper.formatDateTime(date) : '');

/** What the server imports into an address book, and how old contacts are removed from it. */
@Component({
  selector: 'address-book-jobs',
  imports: [DateTimeEditComponent, TranslatePipe],
  templateUrl: './address-book-jobs.component.html',
  styles: ':host { display: grid; gap: var(--space-4); } dl { margin: 0; }',
})
export class AddressBookJobsComponent {
  private readonly actions = new AddressBookActionClientService(inject(ApiClientService));
  private readonly displays = inject(EntityDisplayService);
  private readonly texts = inject(TranslateService);
  private readonly form = inject(FormStateDirective).state;

  private readonly id = computed(() => (this.form().objects()[0] as AddressBook | undefined)?.id ?? 0);
  /** Older servers neither tell nor take any. */
  private readonly hasJobs = inject(AccessCheckerService).isEnabled({
    name: 'AddressBookActionClientService',
  });
  protected readonly mayDelete = computed(
    () =>
      this.hasJobs && !!this.form().content().deleteAllowed && this.rights.hasRight('AdminOwnAddressBooks'),
  );
  private readonly rights = inject(RightsService);
  private readonly info = latestOf(() => {
    const addressBookId = this.id();
    if (!this.hasJobs || addressBookId <= 0) return undefined;
    const request = AddressBookActionRequest.of({ addressBookId, action: 'Info' });
    return this.actions.api.permanentSubscription(() => this.actions.observeinfo(request));
  });
  protected readonly isBusy = computed(
    () => !!(this.info()?.importScheduledOrRunning || this.info()?.deleteScheduledOrRunning),
  );

  protected readonly date = FieldTypes.DateNull;
  protected readonly olderThan = signal<Date | undefined>(undefined);
  private readonly chosen = computed(
    () => ({ addressBookId: this.id(), deleteOlderThan: this.olderThan()?.getTime() }),
    { equal: EqualityHelper.equals },
  );
  /** How many contacts it would be; the question is asked while this is set, and only about what was counted. */
  protected readonly count = linkedSignal<object, AddressBookDeleteInfoResponse | undefined>({
    source: this.chosen,
    computation: () => undefined,
  });
  protected readonly request = injectRequest();

  protected readonly jobs = computed(() => {
    const { deleteProgress: deletion, importProgress: imported } = this.info() ?? {};
    // People come first, but either may take longer.
    const { companiesCompletionEstimationDate: companies, personsCompletionEstimationDate: persons } =
      deletion ?? {};
    const end = persons && companies && companies > persons ? companies : (persons ?? companies);
    return [
      {
        titleKey: 'addressBook.import',
        job: imported,
        facts: [
          ['addressBook.job.nightly', imported?.nightly ? this.texts.getTranslation('generic.yes') : ''],
          ['addressBook.job.persons', imported?.personsImportedCount],
          ['addressBook.job.companies', imported?.companiesImportedCount],
        ] as const,
      },
      {
        titleKey: 'addressBook.deletion',
        job: deletion,
        percent: deletion && !deletion.finishedDate ? deletion.completionPercentage : undefined,
        error: deletion?.errorMsg || (deletion?.error ? 'generic.err' : undefined),
        facts: [
          ['addressBook.olderThan', formatted(deletion?.deleteOlderThan)],
          ['addressBook.job.expected', deletion?.finishedDate ? '' : formatted(end)],
          ['addressBook.job.persons', deletion?.personsDeletedCount],
          ['addressBook.job.companies', deletion?.companiesDeletedCount],
        ] as const,
      },
    ].flatMap(({ job, facts, ...rest }) =>
      job?.startDate
        ? {
            ...rest,
            facts: [
              ['addressBook.job.user', this.displays.get('User', job.userId)?.fullDisplay ?? ''],
              ['addressBook.job.started', formatted(job.startDate)],
              ['addressBook.job.finished', formatted(job.finishedDate)],
              ...facts,
            ].filter(([, value]) => value !== '' && value !== undefined),
          }
        : [],
    );
  });

  protected async ask(): Promise<void> {
    const chosen = this.chosen();
    const request = AddressBookActionRequest.of({ ...chosen, action: 'DeleteContactsInfo' });
    await this.request.run(async () => {
      const count = await this.actions.deleteInfo(request);
      if (chosen === this.chosen()) this.count.set(count);
    }, 'addressBook.deletion.failed');
  }

  protected async delete(): Promise<void> {
    const request = AddressBookActionRequest.of({ ...this.chosen(), action: 'DeleteContacts' });
    this.count.set(undefined);
    this.olderThan.set(undefined);
    await this.request.run(async () => {
      if (!(await this.actions.delete(request))) throw 'rejected';
    }, 'addressBook.deletion.failed');
  }
}
