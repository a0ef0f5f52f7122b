import { Component, computed, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { popupForDialCard } from '#features/people/contract/dial-card';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { shownName } from '#foundation/contract/formats';
import { ClipboardButtonComponent } from '#ui/forms/shared/clipboard-button.component';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TranslatePipe } from '#ui/widgets/translate';
import { linkAddress, type MessagePart, textOf } from '../shared/message-parts';

/** One piece of a message. Nothing in it is taken as HTML. */
@Component({
  selector: 'message-part',
  imports: [ClipboardButtonComponent, PopupAnchorDirective, TranslatePipe],
  template: `@switch (kind()) {
    @case ('link') {<a href="{{ url() }}" target="_blank" rel="noopener noreferrer" [title]="url()" (click)="$event.stopPropagation()">{{ text() }}</a>}
    @case ('person') {<button type="button" class="mention" [clickPopup]="card">{{ text() }}</button>}
    @case ('call') {<button type="button" class="mention" (click)="openCall()"><i class="icon icon-s icon-phone" aria-hidden="true"></i> {{ text() || ('timeline.call.between' | translate) }}</button>}
    @case ('mention') {<span class="mention">{{ text() }}</span>}
    @case ('code') {<code>{{ text() }}</code>}
    @case ('block') {<span class="block"><pre><code>{{ text() }}</code></pre><clipboard-button [text]="text()" /></span>}
    @default {{{ text() }}}
  }`,
  styles: `
    a {
      /* What stands before it must not turn it round. */
      unicode-bidi: isolate;
    }
    code {
      font-family: ui-monospace, monospace;
      font-size: 0.92em;
      background: var(--hover);
      border-radius: var(--radius-s);
      padding: 0.1em 0.3em;
    }
    pre {
      overflow-x: auto;
      margin: 0;
      padding: var(--space-2);
    }
    .block {
      display: flex;
      align-items: start;
      width: fit-content;
      max-width: 100%;
      margin: var(--space-1) 0;
      background: var(--hover);
      border-radius: var(--radius-s);
    }
    pre code {
      background: none;
      padding: 0;
    }
  `,
})
export class MessagePartComponent {
  readonly part = input.required<MessagePart>();

  private readonly login = inject(LoginService);
  private readonly embed = computed(() => {
    const part = this.part();
    return typeof part === 'string' ? undefined : part;
  });
  protected readonly url = computed(() => {
    const { url, contentFragment, fileName, trustedUrl = false, urlMimeType } = this.embed() ?? {};
    const linked = { url: url ?? contentFragment, fileName, trustedUrl, mimeType: urlMimeType };
    return linkAddress(linked, this.login.baseUrl);
  });

  protected readonly kind = computed(() => {
    switch (this.embed()?.chatMessageEmbedType) {
      case 'RemoteUrl':
      case 'LocalDocument':
        return this.url() ? 'link' : 'text';
      case 'UserMention':
        return 'person';
      case 'CallId':
        return 'call';
      case 'ChatRoom':
        return 'mention';
      case 'CodeBlockInline':
        return 'code';
      case 'CodeBlockLarge':
        return 'block';
      default:
        return 'text';
    }
  });

  protected readonly text = computed(() => {
    const part = this.part();
    if (typeof part === 'string') return part;
    const { contentFragment = '', shortenedUrl, title } = part;
    const kind = this.kind();
    if (kind === 'link') return shownName(shortenedUrl || contentFragment).trim();
    return kind === 'call' ? (title ?? '') : textOf(part).trim();
  });

  private readonly timelines = inject(TimelineOpenService, { optional: true });

  /** What stands in the text is the id of the call's entry. */
  protected async openCall(): Promise<void> {
    const history = await this.timelines?.openMyCallsTimeline();
    history?.instance.scrollToReferenceId(this.embed()?.contentFragment ?? '');
  }

  protected readonly card = popupForDialCard(() => ({ jid: this.embed()?.contentFragment?.slice(1) }));
}
