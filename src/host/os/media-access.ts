import { systemPreferences } from 'electron';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { MediaAccess } from '../contract/os-integration';

type MediaType = 'microphone' | 'camera' | 'screen';

const log = getLogger('MediaAccess');

const accessOf: Readonly<Record<string, MediaAccess>> = {
  granted: 'Granted',
  denied: 'Denied',
  restricted: 'Denied',
};

/** Only macOS lets its users decide what an application may hear and see. */
const getMediaAccess = (type: MediaType, platform = process.platform): MediaAccess =>
  platform === 'darwin' ? (accessOf[systemPreferences.getMediaAccessStatus(type)] ?? 'Unknown') : 'Granted';

export class MediaAccesses {
  readonly mediaAccessAudio = new DataEventDispatcher(getMediaAccess('microphone'));
  readonly mediaAccessVideo = new DataEventDispatcher(getMediaAccess('camera'));
  readonly mediaAccessScreen = new DataEventDispatcher(getMediaAccess('screen'));

  refresh(): void {
    this.mediaAccessAudio.triggerIfChanged(getMediaAccess('microphone'));
    this.mediaAccessVideo.triggerIfChanged(getMediaAccess('camera'));
    this.mediaAccessScreen.triggerIfChanged(getMediaAccess('screen'));
  }

  readonly requestMediaAccessAudio = () => this.ask('microphone');
  readonly requestMediaAccessVideo = () => this.ask('camera');

  /** The system has no question for this; the user changes it in the system's settings. */
  readonly requestMediaAccessScreen = async (): Promise<MediaAccess> => {
    this.refresh();
    return getMediaAccess('screen') === 'Granted' ? 'Granted' : 'Denied';
  };

  private async ask(type: 'microphone' | 'camera'): Promise<MediaAccess> {
    if (process.platform !== 'darwin') return 'Granted';
    try {
      const granted = await systemPreferences.askForMediaAccess(type);
      this.refresh();
      return granted ? 'Granted' : 'Denied';
    } catch (error) {
      log.reason(`Ask for the ${type}`, error, { logErrorAsWarn: true })();
      return 'Denied';
    }
  }
}
