import { inject, Pipe, type PipeTransform } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { PresenceService } from '#features/people/contract/presence';
import { JidHelper } from '#foundation/contract/jids';
import { TranslateService } from '#foundation/contract/texts';

/** The names behind chat addresses, as one list: "Anna Berg, Jonas Keller and you". Inside a sentence, "you" is always small. */
@Pipe({ name: 'names' })
export class NamesPipe implements PipeTransform {
  private readonly presence = inject(PresenceService);
  private readonly login = inject(LoginService);
  private readonly texts = inject(TranslateService);

  transform(jids: readonly (string | undefined)[], place: 'start' | 'inside' = 'start'): string {
    const own = this.login.user.value?.userChatId;
    const names = jids.map((jid = '', index) => {
      if (!JidHelper.bareJidEquals(jid, own))
        return this.presence.getPersonPresenceCached(jid)?.displayName || JidHelper.getAccount(jid);
      const you = this.texts.getTranslation('chat.you');
      return index || place === 'inside' ? you : you.charAt(0).toUpperCase() + you.slice(1);
    });
    return new Intl.ListFormat(this.texts.getUsedLocale()).format(names);
  }
}
