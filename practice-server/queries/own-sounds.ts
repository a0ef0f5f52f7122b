/*
 * Lists, adds and deletes the notification sounds of one person. A sound is an entity that refers
 * to an uploaded file by its document id. Updates give true when done, false when refused, and
 * undefined when the request is of another type and the caller should go on.
 */
import { SoundFile, SoundFileMimeDoc } from '#api/messages/sound-files';
import { NotificationSoundsResponse } from '#api/messages/telephony-settings';
import {
  VoipSettingsCreateUserNotificationSoundRequest,
  VoipSettingsDeleteUserNotificationSoundRequest,
  type VoipSettingsUpdateRequest,
} from '#api/messages/telephony-settings-updates';
import type { Server } from '../server';

/** What a person has uploaded to be rung with. */
export function ownSounds({ company }: Pick<Server, 'company'>, personId: number) {
  // Ownership lies in the personId of each sound, so all are filtered.
  const soundFiles = (company.all('SoundFile') as SoundFile[]).filter((sound) => sound.personId === personId);
  return NotificationSoundsResponse.of({
    soundFiles,
    userNotificationSoundIds: soundFiles.map(({ id }) => id),
  });
}

/** Nothing when it is no such request. */
export function updateOwnSound(
  { company, files }: Pick<Server, 'company' | 'files'>,
  personId: number,
  request: VoipSettingsUpdateRequest,
): boolean | undefined {
  if (request instanceof VoipSettingsCreateUserNotificationSoundRequest) {
    const { mimeDocumentId, name } = request;
    // Also false for a document id that is not among the files.
    if (!files.get(mimeDocumentId)?.mimeType.startsWith('audio/')) return false;
    const mimeDocuments = [SoundFileMimeDoc.of({ mimeDocumentId })];
    company.put('SoundFile', SoundFile.of({ personId, name, mimeDocuments }));
    return true;
  }
  if (request instanceof VoipSettingsDeleteUserNotificationSoundRequest) {
    const id = request.userNotificationSoundId;
    // An unknown id gives undefined here, which differs from any person's id, so it is refused
    // like a sound of somebody else.
    if ((company.get('SoundFile', id) as SoundFile | undefined)?.personId !== personId) return false;
    company.remove('SoundFile', id);
    return true;
  }
  return undefined;
}
