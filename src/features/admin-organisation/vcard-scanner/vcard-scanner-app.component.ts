import { Component, computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';
import type { Company, Contact, Person, VcardScannerResponse } from '#api/messages/contacts';
import type { EntityId } from '#api/messages/envelope';
import { EqualityHelper } from '#foundation/contract/equality';
import type { EntityAppSettings } from '#ui/forms/contract/entity-screen';
import { ListDetailSettings } from '#ui/forms/contract/list-details';
import { EntityDisplayComponent } from '#ui/forms/shared/entity-display.component';
import { InlineAppComponent } from '#ui/forms/shared/inline-app.component';
import { whenNamed } from '#ui/forms/shared/when-named';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { AppRef } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';
import { contactApp } from '../contract/apps';
import { type VcardScannerAppSettings, VcardScannerHelper } from '../contract/vcard-scanner';
import { ImageScanComponent } from './image-scan.component';

type VcardScannerStep = 'Input' | 'Company' | 'Person' | 'Result';

/** Leads from the text of a card to a new company and a new person, or to those that are there already. */
@Component({
  selector: 'vcard-scanner-app',
  imports: [EntityDisplayComponent, ImageScanComponent, InlineAppComponent, TranslatePipe],
  templateUrl: './vcard-scanner-app.component.html',
  styles: `
    :host { display: block; padding: var(--space-4); max-width: 44rem; }
    textarea { min-height: 16rem; }
    .stack[hidden] { display: none; }
    inline-app { display: block; border-top: 1px solid var(--border); }
    summary { cursor: pointer; color: var(--accent); }
    pre { white-space: pre-wrap; }
  `,
})
export class VcardScannerAppComponent {
  private readonly app = inject<AppRef<VcardScannerAppSettings>>(AppRef);
  private readonly scanner = inject(VcardScannerHelper);
  private readonly displays = inject(EntityDisplayService);
  protected readonly contactApp = contactApp;

  protected readonly text = signal(this.app.appSettings().text ?? '');
  protected readonly step = signal<VcardScannerStep>('Input');
  protected readonly reading = signal(false);
  protected readonly problem = signal<string | undefined>(undefined);
  protected readonly found = signal<VcardScannerResponse | undefined>(undefined);
  /** The forms of both steps stay as they are left, whichever step is shown. */
  private readonly forms = signal<Partial<Record<VcardScannerStep, AppRef<EntityAppSettings>>>>({});
  private readonly company = computed(() => this.stateOf('Company'), { equal: EqualityHelper.equals });
  private readonly person = computed(() => this.stateOf('Person'), { equal: EqualityHelper.equals });
  private readonly existingCompanyId = signal<EntityId | undefined>(undefined);
  /** Made here, or chosen among those that were there. */
  protected readonly companyId = computed(() => this.existingCompanyId() ?? this.company().savedId);
  protected readonly personId = computed(() => this.person().savedId);

  private readonly newCompany = computed(() => settingsFor(this.found()?.company));
  private readonly newPerson = linkedSignal<Person | undefined, EntityAppSettings | undefined>({
    source: () => {
      const person = this.found()?.person?.deepCopy() as Person | undefined;
      const companyId = Number(this.companyId() ?? 0);
      return person && companyId ? Object.assign(person, { companyId }) : person;
    },
    // Once there is a person, another company changes nothing about them.
    computation: (person, previous) =>
      person && untracked(this.personId) ? previous?.value : settingsFor(person),
  });
  protected readonly cards = computed(() => {
    const { duplicateCompanies, duplicatePersons } = this.found() ?? {};
    const cards = [
      {
        step: 'Company',
        titleKey: 'app.vcard-scanner.step1',
        known: duplicateCompanies,
        settings: this.newCompany(),
        isSaved: !!this.company().savedId,
      },
      {
        step: 'Person',
        titleKey: 'app.vcard-scanner.step2',
        known: duplicatePersons,
        settings: this.newPerson(),
        isSaved: !!this.personId(),
      },
    ] as const;
    return cards.filter(({ settings, step }) => settings && (this.forms()[step] || this.step() === step));
  });

  constructor() {
    this.app.setTitle('app.vcard-scanner', undefined, 'icon-contacts');
    this.app.setLayoutingPreferences({ sizes: [{ width: 860 }] });
    if (this.text()) void this.analyze();
    // What has been saved leads on.
    for (const state of [this.company, this.person]) {
      effect((onCleanup) => {
        const { isWritten, savedId, step } = state();
        if (isWritten || savedId === undefined) return;
        const waiting = whenNamed(this.displays, 'Contact', savedId).subscribe(() =>
          untracked(() => this.leave(step)),
        );
        onCleanup(() => waiting.unsubscribe());
      });
    }
  }

  protected async analyze(): Promise<void> {
    this.problem.set(undefined);
    this.reading.set(true);
    const found = await this.scanner.scan(this.text());
    this.reading.set(false);
    if (!found?.company && !found?.person) {
      this.problem.set('app.vcard-scanner.nothing');
      return;
    }
    this.found.set(found);
    this.step.set(found.company ? 'Company' : 'Person');
  }

  protected opened(step: VcardScannerStep, app: AppRef): void {
    this.forms.update((forms) => ({ ...forms, [step]: app }));
  }

  /** The form was left without saving. */
  protected closed(step: VcardScannerStep, app: AppRef): void {
    if (this.forms()[step] !== app) return;
    this.forms.update((forms) => ({ ...forms, [step]: undefined }));
    this.leave(step);
  }

  /** With a company that was there already, or with what the form has saved. */
  protected leave(step: VcardScannerStep, existingCompanyId?: EntityId): void {
    if (step !== this.step()) return;
    if (step === 'Company') this.existingCompanyId.set(existingCompanyId);
    this.step.set(step === 'Company' && this.found()?.person ? 'Person' : 'Result');
  }

  protected again(): void {
    this.forms.set({});
    this.found.set(undefined);
    this.existingCompanyId.set(undefined);
    this.text.set('');
    this.step.set('Input');
  }

  private stateOf(step: VcardScannerStep) {
    const { formMode, selectedIds } = this.forms()[step]?.appSettings().listDetailSettings ?? {};
    return {
      step,
      isWritten: formMode !== 'View',
      savedId: formMode === 'Create' ? undefined : selectedIds?.[0],
    };
  }
}

function settingsFor(scanned: Company | Person | undefined): EntityAppSettings | undefined {
  const className = (scanned as Contact | undefined)?.getClassName();
  if (!scanned || !className) return undefined;
  return {
    listDetailSettings: ListDetailSettings.create(className),
    filter: { listType: className, scanned },
  };
}
