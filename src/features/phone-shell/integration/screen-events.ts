import { shareApp } from '#features/call-screens/contract/apps';
import type { ChatOutbox } from '#features/chat/contract/outbox';
import { messageBoxOf } from '#features/chat/shared/message-boxes';
import { callHistoryApp } from '#features/timeline/contract/apps';
import { CallTimelineEntry } from '#features/timeline/contract/entries';
import type { TimelineOpenService } from '#features/timeline/contract/open';
import { getLogger } from '#foundation/contract/logging';
import type { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import type { SharedMedia } from '../bridge/app-bridge';
import type { ChatAction, MfaAction } from '../bridge/push-bridge';
import { loginOtherDeviceApp } from '../other-device/login-other-device-app';
import { limited, shareInto, toUpload } from './share-files';

export interface ScreenSurroundings {
  readonly layout: Pick<LayoutManager, 'awaitFullyLoaded' | 'openApp' | 'openPopup'>;
  readonly timelines: Pick<TimelineOpenService, 'openForPersonJid' | 'openForRoom' | 'openMyChatTimeline'>;
  readonly outbox: Pick<ChatOutbox, 'add'>;
  readonly answerLogin: (insecureUuid: string, accepted: boolean) => Promise<void>;
  readonly awaitApiRecheck: () => Promise<void>;
  readonly isLoggedIn: () => boolean;
  readonly openInbox: () => void;
  readonly openCalls: () => void;
  /** For links into the application; false when it leads nowhere. */
  readonly openLink: (url: string) => boolean;
}

const log = getLogger('NativeIntegrationService');

/** What the user wants of the application from outside of it: in a notification, a link or another app. */
export class ScreenEvents {
  private openShare?: AppRef;

  constructor(private readonly around: ScreenSurroundings) {}

  /** Many of these start the app, so they wait until there is a window; their order stays. */
  private whenReady(what: string, action: () => Promise<unknown> | unknown): Promise<void> {
    return this.around.layout
      .awaitFullyLoaded()
      .then(action)
      .then(
        () => {},
        (error) => log.reason(what, error)(),
      );
  }

  chatAction({ fromJid, replyText, groupChat }: ChatAction): Promise<void> {
    const { awaitApiRecheck, outbox, timelines } = this.around;
    return this.whenReady('Chat notification', async () => {
      await awaitApiRecheck();
      if (!fromJid?.trim()) return timelines.openMyChatTimeline();
      if (replyText?.trim()) await outbox.add({ receiverUri: fromJid, groupChat, text: replyText });
      return this.openConversation(fromJid, groupChat);
    });
  }

  async mfaAction({ insecureUuid, response }: MfaAction): Promise<void> {
    if (!insecureUuid?.trim()) return;
    try {
      await this.around.answerLogin(insecureUuid, response === 'Accept');
    } catch (error) {
      log.reason('pushNotificationAction', error)();
    }
  }

  missedCallAction(voipCallId: string | undefined): Promise<void> {
    const { layout } = this.around;
    return this.whenReady('Notification of a missed call', async () => {
      const history = await layout.openApp('Center', 'app.callHistory', callHistoryApp);
      if (!voipCallId?.trim()) return;
      history?.instance.scrollToReferenceId(CallTimelineEntry.referenceIdFromCallId(Number(voipCallId)));
    });
  }

  showCalls(): Promise<void> {
    return this.whenReady('Show the calls', this.around.openCalls);
  }

  /** The code that another device shows is a link as well: it asks to be let in. */
  appLink(url: string): Promise<void> {
    const loginUuid = URL.parse(url)?.searchParams.get('loginUuid');
    if (loginUuid) return this.letOtherDeviceIn(loginUuid);
    return this.whenReady('Link', () => {
      if (!this.around.openLink(url)) log.w('A link leads nowhere')();
    });
  }

  letOtherDeviceIn(loginUuid: string): Promise<void> {
    const { layout, awaitApiRecheck, isLoggedIn } = this.around;
    return this.whenReady('Login of another device', async () => {
      await awaitApiRecheck();
      if (isLoggedIn()) {
        await layout.openPopup(undefined, 'LoginOtherDevice', loginOtherDeviceApp, { loginUuid });
      }
    });
  }

  share(media: SharedMedia | undefined): Promise<void> {
    if (!media || (!media.files.length && !media.text?.trim())) return Promise.resolve();
    return this.whenReady('Share', async () => {
      this.openShare?.close();
      this.openShare = undefined;
      const shared = limited(media);
      await this.around.awaitApiRecheck();
      if (!this.around.isLoggedIn()) return;
      if (shared.targetJid) await this.shareInto(shared.targetJid, shared);
      else await this.askForTarget(shared);
    });
  }

  private async askForTarget({ text = '', files }: SharedMedia): Promise<void> {
    const settings = { text, files: files.map(toUpload) };
    const popup = await this.around.layout.openPopup(undefined, 'ShareAppComponent', shareApp, settings);
    this.openShare = popup;
    popup?.onClose(() => {
      if (this.openShare === popup) this.openShare = undefined;
    });
  }

  private async shareInto(jid: string, shared: SharedMedia): Promise<void> {
    const { outbox, openInbox } = this.around;
    const timeline = await this.openConversation(jid, shared.room);
    if (!timeline) return;
    timeline.backToTarget.set(openInbox);
    await shareInto({ box: messageBoxOf(timeline), outbox, jid }, shared);
  }

  private openConversation(jid: string, room: boolean) {
    const { timelines } = this.around;
    return room ? timelines.openForRoom(jid) : timelines.openForPersonJid(jid);
  }
}
