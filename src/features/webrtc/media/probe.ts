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
  private readonly tried = new Set<string>();

  constructor(
    private readonly inputs: InputOpener,
    private readonly opening: TaskQueue,
    private readonly clock: Clock,
  ) {}

  /** Never fails: whatever is wrong shows when a call needs the microphone. */
  async tryOpenCloseAudioInput(settings: AudioInputSettings, mediaOpen: () => boolean): Promise<void> {
    if (PlatformInfo.isMobile() || mediaOpen()) return;
    this.wanted = true;
    const key = JSON.stringify(microphoneConstraints(settings));
    if (this.tried.has(key)) return;
    this.tried.add(key);
    try {
      await this.opening.invoke(async () => {
        const { microphone } = await this.inputs.getAudioVideoUserMedia(settings, undefined);
        await new Promise<void>((resolve) => this.clock.after(openMsecs, resolve));
        microphone?.stop();
      });
    } catch (error) {
      log.reason('The microphone could not be tried', error, { logErrorAsWarn: true })();
    }
  }
}
