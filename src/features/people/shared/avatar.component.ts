import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { UsedLanguage } from '#ui/frame/contract/language';
import { latestOf } from '#ui/frame/contract/signals';
import { AvatarPictureComponent, type PresenceSign } from '#ui/widgets/avatar';
import { AvatarInfoService, type AvatarSize, type AvatarType } from '../contract/avatar-info';
import type { PersonPresence } from '../contract/presence';
import { presenceSignOf } from './presence-sign';
import { describePresence } from './presence-text';

const sizes = {
  None: undefined,
  VeryTiny: 's',
  Tiny: 's',
  Small: undefined,
  Medium: 'm',
  Large: 'l',
  MXLarge: 'l',
  XLarge: 'xl',
  XXLarge: 'xl',
} as const satisfies Record<AvatarSize, 's' | 'm' | 'l' | 'xl' | undefined>;

/** The picture of whoever is meant by a contact id or a chat address, with the presence if wanted. */
@Component({
  selector: 'avatar',
  imports: [AvatarPictureComponent],
  host: { style: 'display: contents' },
  template: `
    <ui-avatar
      [name]="name() ?? info()?.displayName ?? ''"
      [image]="imageURL() ?? info()?.avatarUrl"
      [icon]="isCompany() ? 'company' : undefined"
      [presence]="shownSign()"
      [size]="size()"
    />
  `,
})
export class AvatarComponent {
  readonly contactId = input<number>();
  readonly jid = input<string>();
  /** Until more is known, or where nothing else is. */
  readonly name = input<string>();
  /** In place of the picture that the server knows. */
  readonly imageURL = input<string>();
  readonly avatarType = input<AvatarType>();
  readonly avatarSize = input<AvatarSize>('Small');
  readonly showIndicator = input(false, { transform: booleanAttribute });
  /** Spares the look-up where the presence is at hand. */
  readonly person = input<PersonPresence>();

  private readonly avatars = inject(AvatarInfoService, { optional: true });
  protected readonly info = latestOf(() =>
    this.avatars?.observeAvatarInfo(this.contactId(), this.jid(), { timeoutMsecs: 0 }),
  );
  protected readonly isCompany = computed(() => (this.avatarType() ?? this.info()?.type) === 'Company');
  protected readonly size = computed(() => sizes[this.avatarSize()]);
  /** In place of what the presence says. */
  readonly sign = input<PresenceSign>();
  private readonly presence = computed(() => this.person() ?? this.info()?.personPresence);
  protected readonly shownSign = computed(() =>
    this.showIndicator() ? (this.sign() ?? presenceSignOf(this.presence())) : undefined,
  );

  private readonly texts = inject(TranslateService);
  private readonly language = inject(UsedLanguage);
  /** What a list would say below the name, for where there is room for the picture alone. */
  readonly words = computed(() => {
    this.language();
    const [presence, sign] = [this.presence(), this.shownSign()];
    const words = presence && describePresence(presence, this.texts);
    return words || (sign ? this.texts.getTranslation(`presence.${sign}`) : '');
  });
}
