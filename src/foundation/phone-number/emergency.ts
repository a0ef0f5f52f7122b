import { countryCodeOf } from './country-codes';
import { defaultCountryCode, type NumberContext, normalizeNumber } from './normalize';

/** By country code; wherever else, 112 is understood at least by mobile phones. */
const numbers: Readonly<Record<string, readonly string[]>> = {
  1: ['911'],
  33: ['112', '15', '17', '18'],
  41: ['112', '117', '118', '144'],
  43: ['112', '122', '133', '144'],
  44: ['112', '999'],
  49: ['110', '112'],
  353: ['112', '999'],
  423: ['112', '117', '118', '144'],
};
const elsewhere = ['112'];

const services = {
  police: ['17', '110', '117', '133'],
  fire: ['18', '118', '122'],
  ambulance: ['15', '144'],
};

export interface EmergencyNumber {
  /** The country code of the place whose help is called. */
  readonly location: string;
  /** Without the prefix for outside lines. */
  readonly emergencyNumber: string;
}

/** `sourceNumber` is the one from which the call would come: it decides who answers. */
export function getEmergencyNumberIdentification(
  number: string | undefined,
  context?: NumberContext,
  sourceNumber?: string,
): EmergencyNumber | undefined {
  const dialled = number?.replaceAll(/\s/g, '') ?? '';
  const location = locationOf(context, sourceNumber);
  if (!dialled || !location) return undefined;
  const prefix = context?.prefix;
  const outside = prefix && dialled.startsWith(prefix) ? dialled.slice(prefix.length) : undefined;
  const emergencyNumber = (numbers[location] ?? elsewhere).find((one) => one === outside || one === dialled);
  return emergencyNumber ? { location, emergencyNumber } : undefined;
}

export function isEmergencyNumber(
  number: string | undefined,
  context?: NumberContext,
  sourceNumber?: string,
) {
  return !!getEmergencyNumberIdentification(number, context, sourceNumber);
}

/** For whatever could keep somebody waiting: as long as nobody knows the country, the numbers of each count. */
export function mayCallForHelp(number: string | undefined, context?: NumberContext, sourceNumber?: string) {
  if (locationOf(context, sourceNumber)) return isEmergencyNumber(number, context, sourceNumber);
  const dialled = number?.replaceAll(/\s/g, '') ?? '';
  const isHelp = (written: string) => Object.values(numbers).some((ofCountry) => ofCountry.includes(written));
  // Nobody knows either whether a digit for outside lines comes first.
  return isHelp(dialled) || isHelp(dialled.slice(1));
}

/** The key of the text that says who is called. */
export function emergencyNumberLabel(
  number: string | undefined,
  context?: NumberContext,
  sourceNumber?: string,
): string | undefined {
  const found = getEmergencyNumberIdentification(number, context, sourceNumber);
  if (!found) return undefined;
  const [service = 'all'] =
    Object.entries(services).find(([, ofService]) => ofService.includes(found.emergencyNumber)) ?? [];
  return `emergencyNumber.${service}`;
}

const locationOf = (context?: NumberContext, sourceNumber?: string) =>
  countryOfSource(sourceNumber, context) ?? countryOfContext(context);

function countryOfSource(sourceNumber: string | undefined, context?: NumberContext): string | undefined {
  const normalized = normalizeNumber(sourceNumber, context);
  return normalized?.startsWith('+') ? countryCodeOf(normalized.slice(1)) : undefined;
}

const countryOfContext = (context: NumberContext | undefined) =>
  context && (context.countryCode || defaultCountryCode);
