/*
 * Turns a finished call to a voice box into that box's greeting: speech as long as the call
 * becomes a file, then a sound file, and the box is replaced by a copy that refers to it.
 */
import { AnsweringMachine } from '#api/messages/devices';
import { SoundFile, SoundFileMimeDoc } from '#api/messages/sound-files';
import { createSpeech } from '../files/samples';
import type { Server } from '../server';
import type { Call } from './call';

/** Whoever has called a voice box to record its greeting finds one there that is as long as the call. */
export function keepGreeting({ company, files }: Pick<Server, 'company' | 'files'>, call: Call): void {
  const { preferredNumber = '', preferredDeviceId } = call.target;
  const box = company.get('Device', preferredDeviceId);
  const { openTime, endTime } = call;
  // A call that was never opened has no length, so the box keeps the greeting it has.
  if (!openTime || !endTime || !preferredNumber.startsWith('record') || !(box instanceof AnsweringMachine))
    return;
  const content = createSpeech(endTime - openTime);
  const { id: mimeDocumentId } = files.add({ name: 'Begrüßung.wav', mimeType: 'audio/wav', content });
  const sound = SoundFile.of({ name: 'Begrüßung', mimeDocuments: [SoundFileMimeDoc.of({ mimeDocumentId })] });
  // Stored before the box, so that whoever follows the box's new id finds the sound.
  company.put('SoundFile', sound);
  company.put('Device', AnsweringMachine.of({ ...box, messageId: 0, messageSoundFileId: sound.id }));
}
