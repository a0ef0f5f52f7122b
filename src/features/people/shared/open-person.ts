import { Injectable, inject } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import type { AppRef } from '#ui/frame/contract/layout';
import type { PersonPresence, RoutePresence } from '../contract/presence';

const log = getLogger('OpenPerson');

type Person = Pick<PersonPresence, 'jid' | 'personId'>;

/** Opens the history of whoever was clicked; one's own entry leads to one's own history. */
@Injectable({ providedIn: 'root' })
export class OpenPersonService {
  private readonly timelines = inject(TimelineOpenService, { optional: true });
  private readonly login = inject(LoginService);

  isMe({ jid, personId }: Person): boolean {
    const user = this.login.user.value;
    return JidHelper.bareJidEquals(jid, user?.userChatId) || (!!personId && personId === user?.userPersonId);
  }

  /** `from` is where "back" leads. */
  async openPerson(person: Person, from?: AppRef): Promise<void> {
    const { timelines } = this;
    if (!timelines) return;
    const { jid, personId } = person;
    try {
      const opened = await (this.isMe(person)
        ? timelines.openMyTimeline()
        : jid
          ? timelines.openForPersonJid(jid)
          : timelines.openForPersonId(personId ?? 0));
      if (opened && from) opened.backToTarget.set(from);
    } catch (error) {
      log.reason(`Open timeline for ${jid ?? personId}`, error)();
    }
  }

  async openRoute({ routeId, routeBuddy, routeRow }: RoutePresence, from?: AppRef): Promise<void> {
    const personId = routeBuddy?.personId || routeRow?.user?.personId || 0;
    const opened =
      (personId > 0 && (await this.timelines?.openForPersonId(personId))) ||
      (await this.timelines?.openCallsForRouteId(routeId));
    if (opened && from) opened.backToTarget.set(from);
  }
}
