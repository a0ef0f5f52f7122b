import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import type { Company, Contact, Person, VcardScannerResponse } from '#api/messages/contacts';
import type { EntityId } from '#api/messages/envelope';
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
  /** Made here, or chosen among those that were there. */
  protected readonly companyId = signal<EntityId | undefined>(undefined);
  protected readonly personId = signal<EntityId | undefined>(undefined);

  private readonly form = signal<AppRef<EntityAppSettings> | undefined>(undefined);
  protected readonly newCompany = computed(() => this.settingsFor(this.found()?.company));
  protected readonly newPerson = computed(() => {
    const person = this.found()?.person?.deepCopy() as Person | undefined;
    const companyId = Number(this.companyId() ?? 0);
    return this.settingsFor(person && companyId ? Object.assign(person, { companyId }) : person);
  });

  constructor() {
    this.app.setTitle('app.vcard-scanner', undefined, 'icon-book');
    this.app.setLayoutingPreferences({ sizes: [{ width: 860 }] });
    if (this.text()) void this.analyze();
    // What has been saved is only looked at.
    effect((onCleanup) => {
      const { formMode, selectedIds: [id] = [] } = this.form()?.appSettings().listDetailSettings ?? {};
      if (formMode !== 'View' || id === undefined) return;
      const waiting = whenNamed(this.displays, 'Contact', id).subscribe(() => untracked(() => this.take(id)));
      onCleanup(() => waiting.unsubscribe());
    });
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

  protected opened(app: AppRef): void {
    this.form.set(app as AppRef<EntityAppSettings>);
  }

  /** The form was left without saving. */
  protected closed(app: AppRef): void {
    if (this.form() === app) this.take(undefined);
  }

  protected take(id: EntityId | undefined): void {
    this.form.set(undefined);
    if (this.step() === 'Company') {
      this.companyId.set(id);
      this.step.set(this.found()?.person ? 'Person' : 'Result');
    } else {
      this.personId.set(id);
      this.step.set('Result');
    }
  }

  protected again(): void {
    this.found.set(undefined);
    this.companyId.set(undefined);
    this.personId.set(undefined);
    this.text.set('');
    this.step.set('Input');
  }

  private settingsFor(scanned: Company | Person | undefined): EntityAppSettings | undefined {
    const className = (scanned as Contact | undefined)?.getClassName();
    if (!scanned || !className) return undefined;
    return {
      listDetailSettings: ListDetailSettings.create(className),
      filter: { listType: className, scanned },
    };
  }
}
