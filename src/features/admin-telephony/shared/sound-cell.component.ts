import { Component, computed, inject, input } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import type { AnyEntity, TableCell } from '#ui/forms/contract/entity-screen';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { SoundPlayerComponent } from '#ui/widgets/sound-player';

/** Lets an announcement be heard in the list. */
@Component({
  selector: 'sound-cell',
  imports: [SoundPlayerComponent],
  // The row would open as well.
  host: { '(click)': '$event.stopPropagation()' },
  template: '@if (url(); as url) { <sound-player compact [url]="url" [durationMsecs]="duration()" /> }',
})
class SoundCellComponent implements TableCell<AnyEntity> {
  readonly row = input.required<AnyEntity>();
  readonly value = input<unknown>();

  private readonly api = inject(ApiClientService);
  private readonly displays = inject(EntityDisplayService, { optional: true });
  private readonly documentId = computed((): number => {
    const { mimeDocumentId = 0, mimeDocuments } = this.row();
    return mimeDocuments?.[0]?.mimeDocumentId || mimeDocumentId;
  });
  protected readonly url = computed(
    () => this.documentId() && this.api.getDocumentDownloadUrl(this.documentId(), 'audio/wav'),
  );
  protected readonly duration = computed(() =>
    Number(this.displays?.get('MimeDocument', this.documentId())?.durationMs ?? 0),
  );
}

export const soundColumn = {
  field: 'mimeDocuments',
  labelKey: 'generic.listen',
  value: () => undefined,
  cell: SoundCellComponent,
  orderField: false,
  width: 190,
  onlyInTable: true,
} as const;
