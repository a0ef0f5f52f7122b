/*
 * Previews a pasted list of phone replacements before it is carried out. A change of the text
 * restarts the resource, which waits, parses the lines and searches for the phones at both
 * addresses of each pair. The template shows the outcome through found, and the button hands the
 * collected ids to the form of the associated app. No phone is saved here.
 */
import { Component, computed, inject, resource } from '@angular/core';
import { AutoconfigDeviceDetailsClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { PromiseHelper } from '#foundation/contract/promises';
import type { EntityAppSettings } from '#ui/forms/contract/entity-screen';
import { FormFieldBase } from '#ui/forms/fields/form-field';
import { TextEditComponent } from '#ui/forms/fields/text-edit.component';
import { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';
import { findPhone, readReplacements } from './replace-phones';

interface Preview {
  /**
   * In plain form, without separators and in lower case, or as typed if nothing is left after
   * stripping.
   */
  readonly oldMac: string;
  readonly newMac: string;
  /** Of the phone that has the old address. */
  readonly name?: string;
  /** Of the phone that has the new one so far. */
  readonly owner?: string;
  /**
   * Of the phones found at either address, the old one's first; empty if neither was found.
   */
  readonly ids: readonly number[];
}

/** Takes addresses of old and new phones, and says which ones they are before anything happens to them. */
@Component({
  selector: 'phone-replacements',
  imports: [TextEditComponent, TranslatePipe],
  template: `
    <text-edit multiline [label]="labelText()" [externalErrors]="state()?.errors()" [value]="current()" (valueChange)="setValue($event)" />
    @for (pair of found(); track pair.oldMac) {
      <p class="line">
        <span class="num">{{ pair.oldMac }}</span>
        <span class="grow cut" [class.error]="!pair.name">
          {{ pair.name ?? ('autoconfigDevice.replace.notFound' | translate) }}
        </span>
        <i class="icon icon-s icon-next" aria-hidden="true"></i>
        <span class="num">{{ pair.newMac }}</span>
      </p>
      @if (pair.owner; as name) {
        <p class="muted caption">{{ 'autoconfigDevice.replace.owner' | translate: pair.newMac : name }}</p>
      }
    }
    @if (ids().length) {
      <button class="btn btn-s" type="button" (click)="selectMacs()">
        {{ 'autoconfigDevice.replace.select' | translate }}
      </button>
    }
  `,
  styles: 'button { width: fit-content; }',
})
export class ReplacementsComponent extends FormFieldBase<string> {
  private readonly app = inject(AppRef);
  private readonly layout = inject(LayoutManager);
  private readonly service = new AutoconfigDeviceDetailsClientService(inject(ApiClientService));

  private readonly previews = resource({
    // A missing value counts as empty text, for which readReplacements gives no pairs and so no
    // search is sent.
    params: () => this.current() ?? '',
    defaultValue: [],
    loader: async ({ params, abortSignal }): Promise<readonly Preview[]> => {
      // Holds back the searches while somebody types: newer text aborts this run during the 300
      // ms, and the check below then ends it with an empty list.
      await PromiseHelper.delay(300);
      return abortSignal.aborted ? [] : Promise.all(readReplacements(params).map((pair) => this.look(pair)));
    },
  });

  /**
   * Reading value() throws while the resource is in its error state, so a failed search shows an
   * empty list instead.
   */
  protected readonly found = computed(() => (this.previews.hasValue() ? this.previews.value() : []));
  /**
   * Phones that swap places turn up in two pairs: ids 1, 2 and 2, 1 become 1, 2 here.
   */
  protected readonly ids = computed(() => [...new Set(this.found().flatMap(({ ids }) => ids))]);

  /** Shows all of them in the form behind the action, the old ones and those that take their places. */
  protected selectMacs(): void {
    const selectedIds = this.ids();
    const form = this.layout.getAppRef(this.app.associateOf ?? '') as AppRef<EntityAppSettings> | undefined;
    // Both levels are copied so that the other settings survive and only the selection is
    // replaced. Without an associated app nothing happens.
    form?.appSettings.update((settings) => ({
      ...settings,
      listDetailSettings: { ...settings.listDetailSettings, selectedIds },
    }));
  }

  private async look({ newMac, oldMac }: { oldMac: string; newMac: string }): Promise<Preview> {
    // Both searches run at once. findPhone gives undefined unless exactly one phone has the
    // address, so several matches count as not found too.
    const [old, next] = await Promise.all([oldMac, newMac].map((mac) => findPhone(this.service, mac)));
    const phones = [old, next].flatMap((found) => found?.autoconfigDevice ?? []);
    // A phone without a name is shown by its address, so an undefined name means that no phone was
    // found, which is what the template tests.
    return {
      oldMac,
      newMac,
      name: old && (old.autoconfigDevice?.name || oldMac),
      owner: next && (next.autoconfigDevice?.name || newMac),
      ids: phones.map(({ id }) => id),
    };
  }
}
