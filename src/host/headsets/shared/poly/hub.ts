import type { Logger } from '#foundation/contract/logging';
import type { PolyResponse } from './answers';
import { PolyConverterService } from './converter';

const hubUrl = 'http://127.0.0.1:32017/Spokes';
const answerMsecs = 5000;

/** Asks the program that reaches these headsets; only on this machine, and without waiting for ever. */
export async function getFromHub(path: string): Promise<string> {
  const answer = await fetch(hubUrl + path, {
    credentials: 'include',
    signal: AbortSignal.timeout(answerMsecs),
  });
  return answer.text();
}

/** The requests that the driver makes; each answers nothing when the hub does not. */
export class PolyHub {
  private readonly converter: PolyConverterService;
  private readonly name: string;

  constructor(
    pluginName: string,
    private readonly get: (path: string) => Promise<string>,
    private readonly log: Logger,
  ) {
    this.converter = new PolyConverterService(log);
    this.name = encodeURIComponent(pluginName);
  }

  readonly devices = () => this.ask('/DeviceServices/Info');
  readonly attach = (uid = '') => this.ask(`/DeviceServices/Attach?uid=${encodeURIComponent(uid)}`);
  readonly release = (session: string) => this.ask(`/DeviceServices/Release?sess=${session}`);
  readonly events = (session: string) => this.ask(`/DeviceServices/Events?sess=${session}`);
  readonly ring = (enabled: boolean) => this.ask(`/DeviceServices/Ring?enabled=${enabled}`);
  readonly mute = (muted: boolean) => this.ask(`/CallServices/MuteCall?name=${this.name}&muted=${muted}`);
  readonly register = () => this.ask(`/SessionManager/Register?name=${this.name}`);
  readonly activate = () => this.ask(`/SessionManager/IsActive?name=${this.name}&active=true`);
  readonly unregister = () => this.ask(`/SessionManager/UnRegister?name=${this.name}`);

  private async ask(path: string): Promise<PolyResponse | undefined> {
    try {
      return this.converter.jsonToPoly(JSON.parse(await this.get(path)));
    } catch (error) {
      this.log.t(`No response on http request for ${path.replace(/\?.*/, '')}`, error)();
      return undefined;
    }
  }
}
