import type { Subscription } from 'rxjs';
import { MultifactorAuthenticationClientService } from '#api/clients/multifactor-authentication';
import { type ApiClientService, askAgain } from '#api/contract/api-client';
import {
  type MfaNotification,
  MfaNotificationResolveQueryContent,
  MfaNotificationSubscribeQueryContent,
  type MfaNotificationSubscribeResponseContent,
  type ResolvedMfaNotification,
} from '#api/messages/login-flow';
import { EventDispatcher, type IEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';

/** The part of the notification list that approvals need. */
export interface ApprovalNotices {
  /** Says where somebody logs in, in three texts, and answers the notification's id. */
  publishMfa(
    origin: readonly [string, string, string],
    accept: () => Promise<boolean>,
    decline: () => Promise<boolean>,
  ): string;
  remove(id: string): void;
}

const log = getLogger('MfaNotificationService');

/** Lets the user approve or decline logins elsewhere. One window of an installation does this for all. */
export class MfaNotificationService {
  private readonly resolved = new EventDispatcher<ResolvedMfaNotification>();
  readonly onMfaResolved: IEvent<ResolvedMfaNotification> = this.resolved.expose();

  private readonly client: MultifactorAuthenticationClientService;
  private readonly subscription: Subscription;
  /** The open requests by their id, each with the id of its notification. */
  private readonly open = new Map<string, { readonly request: MfaNotification; readonly notice: string }>();

  constructor(
    api: ApiClientService,
    private readonly notices: ApprovalNotices,
  ) {
    this.client = new MultifactorAuthenticationClientService(api);
    this.subscription = api
      .permanentSubscription(() =>
        this.client.observeNotifications(new MfaNotificationSubscribeQueryContent()),
      )
      .pipe(askAgain((error) => log.reason('Logins elsewhere are not reported', error)()))
      .subscribe((news) => this.update(news));
  }

  destroy(): void {
    this.subscription.unsubscribe();
  }

  /** An answer that was given in a push notification of the phone; fails when it does not reach the server. */
  async pushNotificationAction(insecureUuid: string, accepted: boolean): Promise<void> {
    const request =
      [...this.open.values()].find((entry) => entry.request.insecureUuid === insecureUuid)?.request ??
      (await this.findAtServer(insecureUuid));
    if (!request?.uuid) throw new Error('This login waits no longer');
    await this.resolve(request.uuid, accepted);
  }

  /** The phone may be woken by the push before it has heard of the request. */
  private async findAtServer(insecureUuid: string): Promise<MfaNotification | undefined> {
    const { newNotifications } = await this.client.notifications(new MfaNotificationSubscribeQueryContent());
    return newNotifications?.find((request) => request.insecureUuid === insecureUuid);
  }

  private update(news: MfaNotificationSubscribeResponseContent): void {
    const { newNotifications = [], resolvedNotifications = [], fullList } = news;
    const listed = new Set(newNotifications.map(({ uuid }) => uuid));
    if (fullList) for (const uuid of this.open.keys()) if (!listed.has(uuid)) this.close(uuid);
    for (const request of newNotifications) this.ask(request);
    for (const request of resolvedNotifications) {
      this.close(request.uuid);
      this.resolved.trigger(request);
    }
  }

  private ask(request: MfaNotification): void {
    const { uuid, deviceType, userAgent, remoteIp, createdFormatted } = request;
    if (!uuid || this.open.has(uuid)) return;
    const answer = (accept: boolean) => async () => {
      try {
        await this.resolve(uuid, accept);
        return true;
      } catch (error) {
        log.reason('The answer to a login was lost', error)();
        // The notification went with the click, but the login still waits.
        if (this.open.delete(uuid)) this.ask(request);
        return false;
      }
    };
    const notice = this.notices.publishMfa(
      [deviceType ?? userAgent ?? '', remoteIp ?? '', createdFormatted ?? ''],
      answer(true),
      answer(false),
    );
    this.open.set(uuid, { request, notice });
  }

  private close(uuid: string | undefined): void {
    const entry = uuid && this.open.get(uuid);
    if (!entry) return;
    this.open.delete(uuid);
    this.notices.remove(entry.notice);
  }

  private async resolve(uuid: string, accept: boolean): Promise<void> {
    const content = MfaNotificationResolveQueryContent.of({ uuid, accept });
    const { succcess } = await this.client.notificationResolve(content);
    if (!succcess) throw new Error('The server refused the answer');
    this.close(uuid);
  }
}
