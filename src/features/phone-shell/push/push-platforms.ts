import type { PushRegistrationQueryContent } from '#api/messages/call-signals';
import { environment } from '#foundation/contract/client';
import type { PushBridge } from '../bridge/push-bridge';

/** Where the server sends what is to reach this phone. */
export interface PushAddress {
  readonly deviceToken: string;
  readonly standardPushUrl: string;
  /** For calls, which have to ring at once. */
  readonly voipPushUrl: string;
  readonly topicDomain?: string;
}

/** The push service of one maker of phones. */
export interface PushPlatform {
  /** The server's name for it. */
  readonly pushApp: string;
  /** Waits until the shell knows it. */
  address(): Promise<PushAddress>;
  register(registration: PushRegistrationQueryContent): Promise<unknown>;
}

type Register = PushPlatform['register'];

export const androidPush = (push: PushBridge): PushPlatform => ({
  pushApp: 'orvaneAndroidPusher',
  async address() {
    const { deviceToken, topicDomain } = await push.pushRegistrationStatus.awaitChecked(
      (tokens) => !!tokens.deviceToken,
    );
    const url = `https://fcm.googleapis.com/fcm/send?to=${encodeURIComponent(deviceToken!)}`;
    return { deviceToken: deviceToken!, standardPushUrl: url, voipPushUrl: url, topicDomain };
  },
  register: (registration) => push.register(registration),
});

export const iosPush = (push: PushBridge, register: Register): PushPlatform => ({
  pushApp: 'orvaneIosPusher',
  async address() {
    const { deviceToken, voipToken, topicDomain } = await push.pushRegistrationStatus.awaitChecked(
      (tokens) => !!tokens.deviceToken && !!tokens.voipToken,
    );
    const server = `https://api.${environment.production ? '' : 'development.'}push.apple.com`;
    const urlOf = (token: string) => `${server}/3/device/${encodeURIComponent(token)}`;
    return {
      deviceToken: deviceToken!,
      standardPushUrl: urlOf(deviceToken!),
      voipPushUrl: urlOf(voipToken!),
      topicDomain,
    };
  },
  register,
});

/** For developers: a browser that the server takes for a phone, the same one after every reload. */
export const browserPush = (
  register: Register,
  storage: Pick<Storage, 'getItem' | 'setItem'> = localStorage,
): PushPlatform => ({
  pushApp: 'orvaneFakePusher',
  async address() {
    const id = storage.getItem('fakePushId')?.trim() || (globalThis.crypto?.randomUUID?.() ?? '');
    storage.setItem('fakePushId', id);
    return {
      deviceToken: id,
      standardPushUrl: `fake standard push ${id}`,
      voipPushUrl: `fake voip push ${id}`,
      topicDomain: `fake topic domain${id}`,
    };
  },
  register,
});
