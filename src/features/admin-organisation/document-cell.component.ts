import { Component, computed, inject, input } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import type { AnyEntity, TableCell } from '#ui/forms/contract/entity-screen';
import { FilmDirective } from '#ui/widgets/playback';
import { SoundPlayerComponent } from '#ui/widgets/sound-player';

/** What is in a file, as far as it can be seen or heard at once. */
@Component({
  selector: 'document-cell',
  imports: [FilmDirective, SoundPlayerComponent],
  template: `
    @switch (kind()) {
      @case ('image') { <img alt="" loading="lazy" [src]="image()" /> }
      @case ('audio') { <sound-player compact [url]="url()" [durationMsecs]="0" /> }
      @case ('video') { <video controls preload="none" [src]="url()"></video> }
    }
  `,
  styles:
    ':is(img, video) { display: block; max-height: 2rem; max-width: 100%; border-radius: var(--radius-s); }',
})
export class DocumentCellComponent implements TableCell<AnyEntity> {
  readonly row = input.required<AnyEntity>();
  readonly value = input<unknown>();

  private readonly api = inject(ApiClientService);
  private readonly mimeType = computed(() => String(this.value() ?? ''));
  private readonly fileId = computed((): number => this.row().document?.mimeDocumentId ?? 0);
  protected readonly kind = computed(() => this.mimeType().split('/')[0]);
  protected readonly image = computed(() => this.api.getDocumentImageUrl(this.fileId(), this.mimeType()));
  protected readonly url = computed(() => this.api.getDocumentDownloadUrl(this.fileId(), this.mimeType()));
}
