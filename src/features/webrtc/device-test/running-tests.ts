import { getLogger } from '#foundation/contract/logging';
import { fullProcessing, type VideoFilter } from '../contract/media';
import { cameraConstraints, microphoneConstraints } from '../media/capture';
import { capture, Microphone, openCamera } from '../media/inputs';

/** Empty stands for the system's default device. */
export interface AudioDeviceIds {
  readonly in?: string;
  readonly out?: string;
}

export interface RunningTest {
  readonly stream: MediaStream;
  /** Of a microphone. */
  readonly level?: () => number;
  stop(): void;
}

const log = getLogger('MediaDeviceTest');

/** The microphone is heard on the speaker one second later. */
export async function startAudioTest({ in: input, out: output }: AudioDeviceIds): Promise<RunningTest> {
  const settings = { deviceId: input, ...fullProcessing };
  // Unlike a call, a test never takes another device than the chosen one.
  const microphone = new Microphone(settings, await capture({ audio: microphoneConstraints(settings) }));
  const { level } = microphone;
  const speaker = new Audio();
  if (level) {
    playOn(speaker, level.getDelayedAudioSrc(), output).catch((error) =>
      log.reason(`The speaker ${output} cannot be tested`, error, { logErrorAsWarn: true })(),
    );
  }
  return {
    stream: microphone.stream,
    level: level && (() => level.getAudioLevel()),
    stop: () => {
      speaker.srcObject = null;
      microphone.stop();
    },
  };
}

async function playOn(speaker: HTMLAudioElement, stream: MediaStream, deviceId = ''): Promise<void> {
  if (deviceId) await speaker.setSinkId(deviceId);
  speaker.srcObject = stream;
  await speaker.play();
}

export async function startCameraTest(deviceId?: string, filter?: VideoFilter): Promise<RunningTest> {
  const settings = { deviceId: deviceId === 'default' ? undefined : deviceId, filter };
  return openCamera(settings, await capture({ video: cameraConstraints(settings) }));
}
