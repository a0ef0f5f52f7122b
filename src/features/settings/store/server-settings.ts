import type { Observable } from 'rxjs';
import type { SettingsClientService } from '#api/clients/functions';
import { ApiClientError } from '#api/contract/api-client-error';
import type { LoginService } from '#api/contract/login';
import {
  UserSettingNodeRequest,
  type UserSettingNodeResponse,
  UserSettingNodeUpdateRequest,
} from '#api/messages/user-lists';
import { DataEventDispatcher, EventDispatcher, type IEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { call, describeService, event, observable } from '#foundation/contract/messaging';
import { PromiseHelper } from '#foundation/contract/promises';
import { assertTaken } from '../shared/refusal';

/** The texts that the server keeps for the user, by name. One window asks for them, for all others. */
export abstract class ServerSettings {
  /** The text now and after every change; nothing while none is stored. */
  abstract observe(name: string): Observable<string | undefined>;
  abstract store(name: string, text: string, inProfile: boolean): Promise<void>;

  /** Has every window delete what this device keeps. */
  abstract clearDevice(): Promise<void>;
  abstract readonly onClearDevice: IEvent;
}

export const serverSettingsDescription = describeService(ServerSettings, 'serverSettings', {
  observe: observable(),
  store: call(),
  clearDevice: call(),
  onClearDevice: event(),
});

const log = getLogger('ServerSettings');

export class ServerSettingsImpl extends ServerSettings {
  private readonly clearing = new EventDispatcher();
  readonly onClearDevice = this.clearing.expose();
  private readonly nodes = new Map<string, SettingNode>();

  constructor(
    private readonly client: SettingsClientService,
    private readonly login: Pick<LoginService, 'user'>,
  ) {
    super();
  }

  observe(name: string): Observable<string | undefined> {
    return this.node(name).text.observe();
  }

  store(name: string, text: string, inProfile: boolean): Promise<void> {
    return this.node(name).store(text, inProfile);
  }

  async clearDevice(): Promise<void> {
    this.clearing.trigger();
  }

  destroy(): void {
    for (const node of this.nodes.values()) node.destroy();
  }

  private node(name: string): SettingNode {
    const known = this.nodes.get(name);
    if (known) return known;
    const node = new SettingNode(name, this.client, () => this.login.user.value?.userId ?? 0);
    this.nodes.set(name, node);
    return node;
  }
}

/** How often another device may have been faster, or the line may have broken. */
const attempts = 5;

const isLineLost = (error: unknown) => error instanceof ApiClientError && error.isConnectionFailure;

/** One text, followed for as long as the user is logged in. */
class SettingNode {
  readonly text = new DataEventDispatcher<string | undefined>();
  private version = 0;
  private readonly writing = PromiseHelper.serialize();
  private readonly subscription;

  constructor(
    private readonly name: string,
    private readonly client: SettingsClientService,
    private readonly userId: () => number,
  ) {
    const subscribe = () =>
      client.observeSettings(
        UserSettingNodeRequest.of({
          userId: userId(),
          nodeType: 'User',
          subscribeNodeNames: new Map([[name, this.version]]),
        }),
      );
    this.subscription = client.api.permanentSubscription(subscribe).subscribe({
      next: (answer) => this.receive(answer),
      error: (error) => log.reason(`Setting ${name} cannot be read`, error)(),
    });
  }

  store(newContent: string, storeInProfile: boolean): Promise<void> {
    return this.writing.invoke(async () => {
      for (let attempt = 1; attempt <= attempts; attempt++) {
        const request = UserSettingNodeUpdateRequest.of({
          userId: this.userId(),
          nodeType: 'User',
          nodeName: this.name,
          previousVersion: this.version,
          storeInProfile,
          newContent,
        });
        const answer = await this.client.update(request).catch((error) => {
          if (!isLineLost(error) || attempt === attempts) throw error;
        });
        // It may have arrived or not; the version tells the server.
        if (!answer) continue;
        const { result, newVersion } = answer;
        if (result === 'Ok' || result === 'Unchanged') return this.take(newVersion, newContent);
        // What the user has chosen last counts, also when another device has stored something meanwhile.
        if (result !== 'ConcurrentModificationError' || attempt === attempts) {
          log.w(`${this.name} was not stored: ${result}`)();
          assertTaken(result);
        }
        this.version = newVersion;
      }
    });
  }

  destroy(): void {
    this.subscription.unsubscribe();
  }

  /** What is missing has not changed since the version that the server was told. */
  private receive({ updates = [] }: UserSettingNodeResponse): void {
    const news = updates.find(({ nodeName }) => nodeName === this.name);
    this.take(news?.version ?? this.version, news ? news.content : this.text.value);
  }

  private take(version: number, text: string | undefined): void {
    this.version = version;
    this.text.trigger(text);
  }
}
