import { clipboard } from 'electron';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';

/** Longer texts only happen to begin with a digit. */
const longestNumber = 40;

/** Linux tells what is marked in other programs; elsewhere the user copies it first. */
function markedTexts(): Promise<string[]> {
  const sources = process.platform === 'linux' ? [clipboard.selection, clipboard] : [clipboard];
  return Promise.all(sources.map((source) => source.readText()));
}

export const findMarkedNumber = async () => phoneNumberIn(await markedTexts());

export const findMarkedText = async () => (await markedTexts()).find((text) => text.trim());

export function phoneNumberIn(texts: readonly string[]): string | undefined {
  return texts
    .map((text) => PhonenumberHelper.readNumber(text.trim()).replace(/^sip:/i, ''))
    .find((text) => text.length <= longestNumber && PhonenumberHelper.isPlainNumber(text));
}
