import { Component, computed, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import type {
  ChatLinkGroupTimelineEntry,
  ChatLinkTimelineEntry,
  LinkPreview,
} from '#features/timeline/contract/entries';
import { AppRef } from '#ui/frame/contract/layout';
import { downloadFromUrl } from '#ui/frame/shared/download';
import { asDownload } from '#ui/widgets/file-address';
import { FilmDirective } from '#ui/widgets/playback';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { mediaPreviewApp } from '../contract/media-preview';
import { AudioPlayerComponent } from '../media/audio-player.component';
import { EntryInUseDirective } from '../shared/entry-in-use';
import { linkAddress, parseTextContent, safeUrl } from '../shared/message-parts';
import { offerMessageSheet } from './message-sheet';
import { ReactionMenuComponent } from './reaction-menu.component';
import { ReadTickComponent } from './read-tick.component';
import { TimelineEntryControlsComponent } from './timeline-entry-controls.component';

const mostPictures = 4;

/** A file or a link of a message, or all of its pictures. */
@Component({
  selector: 'timeline-entry-chat-link',
  imports: [
    AudioPlayerComponent,
    FilmDirective,
    TimelineEntryControlsComponent,
    ReactionMenuComponent,
    ReadTickComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  hostDirectives: [EntryInUseDirective],
  templateUrl: './chat-link-entry.component.html',
  styleUrl: './chat-link-entry.component.css',
})
export class TimelineEntryChatLinkComponent {
  readonly timelineEntry = input.required<ChatLinkTimelineEntry | ChatLinkGroupTimelineEntry>();

  private readonly app = inject(AppRef);
  protected readonly active = inject(EntryInUseDirective).active;
  protected readonly message = computed(() => this.timelineEntry().associateMessage);
  protected readonly previews = computed<readonly LinkPreview[]>(() => {
    const { content } = this.timelineEntry();
    return 'length' in content ? content : [content];
  });
  /** Without a text of its own, the message is this file. */
  protected readonly standsForMessage = computed(() => {
    const message = this.message();
    return !message || !parseTextContent(message).length;
  });
  protected readonly embedIndex = computed(() => {
    const entry = this.timelineEntry();
    return this.standsForMessage() || !('embedIndex' in entry) ? undefined : entry.embedIndex;
  });
  /** What stands for it in the text, as long as the message is more than that. */
  protected readonly part = computed(() => {
    const [{ contentFragment: part = '' } = {}, ...others] = this.previews();
    const rest = this.message()?.text?.replace(part, '').trim();
    return others.length || !rest ? undefined : part || undefined;
  });
  /** To which of them people can have reacted. */
  protected readonly parts = computed(() => {
    const shown = new Set(this.previews().map(({ contentFragment }) => contentFragment));
    const embeds = this.message()?.chatMessageEmbeds ?? [];
    const own = embeds.flatMap((embed, index) => (shown.has(embed.contentFragment) ? index : []));
    return this.standsForMessage() ? [undefined, ...own] : own;
  });

  protected readonly url = safeUrl;
  private readonly login = inject(LoginService);
  protected readonly addressOf = (preview: LinkPreview) => linkAddress(preview, this.login.baseUrl);

  constructor() {
    offerMessageSheet(TimelineEntryChatLinkComponent, () => {
      const message = this.message();
      const [embedIndex, part] = [this.embedIndex(), this.part()];
      return message && { entry: this.timelineEntry(), message, embedIndex, part };
    });
  }

  protected readonly pictures = computed(() =>
    this.previews().filter(
      ({ linkType, trustedThumbnailUrl }) => linkType === 'Image' && !!safeUrl(trustedThumbnailUrl),
    ),
  );
  /** Of many pictures, the last place tells how many more there are; everything else has a place of its own. */
  protected readonly shown = computed(() => {
    const hidden = this.pictures().slice(mostPictures);
    return this.previews().filter((preview) => !hidden.includes(preview));
  });
  protected moreThan(preview: LinkPreview): number {
    const [place, count] = [this.pictures().indexOf(preview), this.pictures().length];
    return place === mostPictures - 1 && count > mostPictures ? count - place : 0;
  }

  protected nameOf({ fileName, title, url }: LinkPreview): string {
    return fileName || title || url || '';
  }

  protected downloadUrl({ url, trustedUrl }: LinkPreview): string | undefined {
    const safe = safeUrl(url);
    return safe && trustedUrl ? asDownload(safe) : safe;
  }

  protected download(preview: LinkPreview): void {
    const url = this.downloadUrl(preview);
    if (url) downloadFromUrl(url, this.nameOf(preview));
  }

  protected open(selected: LinkPreview): void {
    const images = this.pictures().map((preview) => ({
      name: this.nameOf(preview),
      url: safeUrl(preview.trustedPreviewUrl ?? preview.url) ?? '',
      downloadUrl: this.downloadUrl(preview),
    }));
    const selectedIndex = this.pictures().indexOf(selected);
    void this.app.openAssociatePopup(undefined, 'media', mediaPreviewApp, { images, selectedIndex });
  }
}
