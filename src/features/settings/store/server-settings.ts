import { merge, type Observable, ReplaySubject } from 'rxjs';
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

/** What a change was made from. */
export interface Basis {
  readonly text: string | undefined;
}

/** The texts that the server keeps for the user, by name. One window asks for them, for all others. */
export abstract class ServerSettings {
  /** The text now and after every change, nothing while none is stored; fails when the server refuses to tell. */
  abstract observe(name: string): Observable<string | undefined>;
  /** Answers false, and stores nothing, when another device has stored something else than the basis meanwhile. */
  abstract store(name: string, text: string, inProfile: boolean, basis?: Basis): Promise<boolean>;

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
    const { text, refused } = this.node(name);
    return merge(text.observe(), refused);
  }

  store(name: string, text: string, inProfile: boolean, basis?: Basis): Promise<boolean> {
    return this.node(name).store(text, inProfile, basis);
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
    // Whoever asks next may be luckier.
    node.refused.subscribe({ error: () => this.nodes.delete(name) });
    return node;
  }
}

/** How often another device may have been faster, or the line may have broken. */
const attempts = 5;

const isLineLost = (error: unknown) => error instanceof ApiClientError && error.isConnectionFailure;

/** One text, followed for as long as the user is logged in. */
class SettingNode {
  readonly text = new DataEventDispatcher<string | undefined>();
  readonly refused = new ReplaySubject<never>();
  private version = 0;
  private readonly writing = PromiseHelper.serialize();
  private readonly subscription;

  constructor(
    private readonly name: string,
    private readonly client: SettingsClientService,
    private readonly userId: () => number,
  ) {
    const subscribe = () => client.observeSettings(this.request());
    this.subscription = client.api.permanentSubscription(subscribe).subscribe({
      next: (answer) => this.receive(answer),
      error: (error) => this.refused.error(error),
    });
  }

  store(newContent: string, storeInProfile: boolean, basis?: Basis): Promise<boolean> {
    return this.writing.invoke(async () => {
      for (let attempt = 1; ; attempt++) {
        if (basis && basis.text !== this.text.value) return this.text.value === newContent;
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
        if (result === 'Ok' || result === 'Unchanged') {
          this.take(newVersion, newContent);
          return true;
        }
        if (result !== 'ConcurrentModificationError' || attempt === attempts) {
          log.w(`${this.name} was not stored: ${result}`)();
          assertTaken(result);
        }
        // Without a basis, what the user has chosen last counts, whatever another device has stored.
        if (basis) this.receive(await this.client.settings(this.request()));
        else this.version = newVersion;
      }
    });
  }

  destroy(): void {
    this.subscription.unsubscribe();
  }

  private request(): UserSettingNodeRequest {
    return UserSettingNodeRequest.of({
      userId: this.userId(),
      nodeType: 'User',
      subscribeNodeNames: new Map([[this.name, this.version]]),
    });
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
