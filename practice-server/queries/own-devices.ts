/*
 * Applies the two changes people may make to their own devices: the target number of a bridge, and
 * the PIN or message of an answering machine. True means stored, false refused, and undefined
 * leaves the request to the caller.
 */
import { AnsweringMachine, BridgeDevice, type Device } from '#api/messages/devices';
import {
  VoipSettingsUpdateAnsweringMachineMessageRequest,
  VoipSettingsUpdateBridgeDeviceRequest,
  type VoipSettingsUpdateRequest,
} from '#api/messages/telephony-settings-updates';
import type { EntityStore } from '../entities/store';

/** What people change at their own devices; nothing when it is no such request. */
export function updateOwnDevice(
  company: EntityStore,
  own: readonly Device[],
  request: VoipSettingsUpdateRequest,
): boolean | undefined {
  // Looks among the own devices only, so the id of somebody else's device is refused like an
  // unknown one.
  const find = (deviceId: number) => own.find(({ id }) => id === deviceId);
  if (request instanceof VoipSettingsUpdateBridgeDeviceRequest) {
    const device = find(request.deviceId);
    if (!(device instanceof BridgeDevice)) return false;
    const { targetNumber = '' } = request;
    // "+49 (30) 12-3" passes; "*21" fails at its first character, and a missing number fails too.
    if (!/^[+\d][\d\s/()*#-]*$/.test(targetNumber)) return false;
    company.put('Device', BridgeDevice.of({ ...device, targetNumber }));
    return true;
  }
  if (request instanceof VoipSettingsUpdateAnsweringMachineMessageRequest) {
    const device = find(request.deviceId);
    if (!(device instanceof AnsweringMachine)) return false;
    const { setPin, pin, setMessage, documentId, soundFileId } = request;
    // Spreading a false flag adds nothing, so the device keeps its stored value.
    const changes = {
      ...(setPin && { pin }),
      ...(setMessage && { messageId: documentId, messageSoundFileId: soundFileId }),
    };
    company.put('Device', AnsweringMachine.of({ ...device, ...changes }));
    return true;
  }
  return undefined;
}
