import { AnsweringMachine, type Device } from '#api/messages/devices';

const isVoiceBox = (device: Device): device is AnsweringMachine => device instanceof AnsweringMachine;
const nameOf = ({ name, id }: AnsweringMachine) => name || String(id);

/** The user's own before those of groups, each by name. */
export function voiceBoxesOf(
  own: readonly Device[] = [],
  groups: readonly Device[] = [],
): readonly AnsweringMachine[] {
  return [own, groups].flatMap((devices) =>
    devices.filter(isVoiceBox).sort((a, b) => nameOf(a).localeCompare(nameOf(b))),
  );
}

/** The key of a text about what is wrong with it; no PIN is none that is wrong. */
export function pinProblem(pin: string): string | undefined {
  if (/\D/.test(pin)) return 'settings.voiceBox.pin.digits';
  return pin.length > 8 ? 'settings.voiceBox.pin.long' : undefined;
}
