import type { Clock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import type { TaskQueue } from '#foundation/contract/promises';
import { PlatformInfo } from '#foundation/device';
import { type AudioInputSettings, microphoneConstraints } from './capture';
import type { InputOpener } from './inputs';

const log = getLogger('UserMedia');
const openMsecs = 1000;

/**
 * Opens the microphone once and closes it again: the browser then asks for permission and tells the names of the devices
 * before somebody waits for a call.
 */
export class MicrophoneProbe {
  /** Once it was asked for, each new microphone is tried as well. */
  wanted = false;
  private readonly outcomes = new Map<string, Promise<unknown>>();

  constructor(
    private readonly inputs: InputOpener,
    private readonly opening: TaskQueue,
    private readonly clock: Clock,
  ) {}

  /** Never fails, and gives what is wrong with the microphone; each is opened once. */
  async tryOpenCloseAudioInput(settings: AudioInputSettings, mediaOpen: () => boolean): Promise<unknown> {
    if (PlatformInfo.isMobile() || mediaOpen()) return undefined;
    this.wanted = true;
    const key = JSON.stringify(microphoneConstraints(settings));
    const outcome = this.outcomes.get(key) ?? this.openAndClose(settings);
    this.outcomes.set(key, outcome);
    return outcome;
  }

  private async openAndClose(settings: AudioInputSettings): Promise<unknown> {
    try {
      await this.opening.invoke(async () => {
        const { microphone } = await this.inputs.getAudioVideoUserMedia(settings, undefined);
        await new Promise<void>((resolve) => this.clock.after(openMsecs, resolve));
        microphone?.stop();
      });
      return undefined;
    } catch (error) {
      log.reason('The microphone could not be tried', error, { logErrorAsWarn: true })();
      return error;
    }
  }
}
