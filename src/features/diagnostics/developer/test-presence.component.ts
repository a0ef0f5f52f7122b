import { Component, inject } from '@angular/core';
import { PresenceService } from '#features/people/contract/presence';
import { PresenceStatusIndicatorComponent } from '#features/people/shared/presence-indicator.component';
import { dataEventToSignal } from '#ui/frame/contract/signals';

interface Variant {
  readonly caption?: string;
  readonly isTight?: boolean;
  readonly phone?: boolean;
  readonly chat?: boolean;
  readonly words?: boolean;
}

/** The own presence, in every way in which its sign can be shown. */
@Component({
  selector: 'test-presence',
  imports: [PresenceStatusIndicatorComponent],
  template: `
    @for (horizontal of [true, false]; track horizontal) {
      @for (variant of variants; track variant.caption) {
        <div class="stack">
          <span class="caption muted">{{ variant.caption ?? 'horizontal:' + horizontal }}</span>
          <presence-status-indicator
            [personPresence]="me()"
            [horizontalMode]="horizontal"
            [showPhoneStatus]="variant.phone ?? true"
            [showChatStatus]="variant.chat ?? true"
            [showExtendedInfo]="variant.words ?? false"
            [style.width.px]="variant.isTight && horizontal ? 100 : null"
            [style.height.px]="variant.isTight && !horizontal ? 50 : null"
          />
        </div>
      }
    }
  `,
  styles: `
    :host { display: grid; grid-template-columns: repeat(auto-fill, minmax(9rem, 1fr)); gap: var(--space-4); width: 100%; }
  `,
})
export class TestPresenceComponent {
  protected readonly me = dataEventToSignal(inject(PresenceService).onOwnGlobalPersonPresence);
  protected readonly variants: readonly Variant[] = [
    {},
    { caption: '100 wide or 50 high', isTight: true },
    { caption: 'showExtendedInfo:true', words: true },
    { caption: 'showChatStatus:false', chat: false },
    { caption: 'showPhoneStatus:false', phone: false },
    { caption: 'neither status', chat: false, phone: false },
    { caption: 'neither, showExtendedInfo:true', chat: false, phone: false, words: true },
  ];
}
