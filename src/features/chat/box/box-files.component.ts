import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import type { CompletedUpload } from '#ui/frame/contract/upload';
import { fileAddress } from '#ui/widgets/file-address';
import { FilmDirective } from '#ui/widgets/playback';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { mediaPreviewApp } from '../contract/media-preview';
import { AudioPlayerComponent } from '../media/audio-player.component';
import type { BoxUploads } from './box-uploads';

/** The files of an unsent message, to be looked at or listened to once more before it goes out. */
@Component({
  selector: 'box-files',
  imports: [AudioPlayerComponent, FilmDirective, NgTemplateOutlet, TooltipDirective, TranslatePipe],
  host: { style: 'display: contents' },
  templateUrl: './box-files.component.html',
})
export class BoxFilesComponent {
  readonly uploads = input.required<BoxUploads>();

  private readonly app = inject(AppRef);
  protected readonly addressOf = fileAddress;
  protected readonly names = computed(() => {
    const { completed, unfinished } = this.uploads();
    return [...completed(), ...unfinished()].map(({ name }) => name).join(', ');
  });

  protected openMediaPreviewPopup({ name, getUrl: url }: CompletedUpload): void {
    const settings = { images: [{ name, url, downloadUrl: url }], selectedIndex: 0 };
    void this.app.openAssociatePopup(undefined, 'media', mediaPreviewApp, settings);
  }
}
