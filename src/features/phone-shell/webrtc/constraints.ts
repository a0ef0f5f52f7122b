/*
 * Converts the constraints of a getUserMedia call into the list that the shell takes. Each name is
 * looked up in a table of known constraints, whose type picks the converter for the value, and the
 * path grows along the way so that an error names the exact spot. Numbers keep their limits, while
 * texts and flags know just an exact value or a wish. Unknown names are dropped with a warning
 * unless they are mandatory.
 */
import { getLogger } from '#foundation/contract/logging';

export type ConstraintType = 'integer' | 'double' | 'string' | 'boolean';

/** Limits and wishes for one value. */
interface Range<T> {
  readonly min?: T;
  readonly max?: T;
  readonly exact?: T;
  readonly ideal?: T;
}

/** One constraint as the shell takes it: with its name, and its value under the name of its type. */
export type NativeConstraint = { readonly name: string } & (
  | { readonly integer: Range<number> }
  | { readonly dbl: Range<number> }
  | { readonly str: Pick<Range<readonly string[]>, 'exact' | 'ideal'> }
  | { readonly bool: Pick<Range<boolean>, 'exact' | 'ideal'> }
);

const log = getLogger('NativeWebRtc');

/**
 * Arrays pass this test as well, so toWish has to tell them apart itself.
 */
const isObject = (value: unknown): value is Readonly<Record<string, unknown>> =>
  typeof value === 'object' && value !== null;
const isGiven = (value: unknown) => value !== undefined && value !== null;

/** Nothing, when nothing is asked for; an empty list asks for anything. */
export function toNativeConstraints(
  wanted: unknown,
  path: string,
  known: Readonly<Record<string, string>>,
): readonly NativeConstraint[] | undefined {
  if (!isGiven(wanted) || wanted === false) return undefined;
  if (wanted === true) return [];
  if (!isObject(wanted)) throw new Error('illegal constraints');
  return Object.entries(wanted).flatMap(([name, value]) => {
    // Asking for own properties keeps an inherited name such as "toString" from passing as a known
    // constraint.
    const type = Object.hasOwn(known, name) ? known[name] : undefined;
    if (type) return [convert(name, type, value, `${path}.${name}`)];
    // A limit or an exact value can't be ignored without breaking what the caller demands, so it
    // throws. A mere wish such as { ideal: "always" } is dropped with the warning below.
    if (isObject(value) && [value.min, value.max, value.exact].some(isGiven)) {
      const text = JSON.stringify(value);
      throw new Error(`${path}.${name}: Mandatory value for unsupported constraint ${text}`);
    }
    log.w(`Unsupported constraint ${name}`)();
    return [];
  });
}

function convert(name: string, type: string, value: unknown, path: string): NativeConstraint {
  switch (type) {
    case 'integer':
      return { name, integer: toNativeRange(value, path, toInteger) };
    case 'double':
      return { name, dbl: toNativeRange(value, path, toDouble) };
    case 'string':
      return { name, str: toWish(value, path, toConstraintStringList) };
    case 'boolean':
      return { name, bool: toWish(value, path, toFlag) };
    default:
      throw new Error(`${path}: unknown constraint type ${type}`);
  }
}

type Convert<T> = (value: unknown, path: string) => T | undefined;

function toNativeRange<T>(value: unknown, path: string, part: Convert<T>): Range<T> {
  // A plain value is a wish: 640 becomes { ideal: 640 }.
  if (!isObject(value)) return { ideal: part(value, path) };
  const { min, max, exact, ideal } = value;
  // An exact value leaves no room for limits or wishes beside it. Null counts as not given, so {
  // exact: 1, ideal: null } passes.
  if (isGiven(exact) && [min, max, ideal].some(isGiven)) {
    throw new Error(`${path}: you cannot specify this combination ${JSON.stringify(value)}`);
  }
  // Parts that were not given stay undefined, because the converters return undefined for them; a
  // zero is kept.
  return {
    min: part(min, `${path}.min`),
    max: part(max, `${path}.max`),
    exact: part(exact, `${path}.exact`),
    ideal: part(ideal, `${path}.ideal`),
  };
}

/** Texts and flags have no limits; a plain value is a wish. */
function toWish<T>(value: unknown, path: string, part: Convert<T>): Pick<Range<T>, 'exact' | 'ideal'> {
  // A list of texts is an object too, yet it is a plain value here: ["a", "b"] becomes { ideal:
  // ["a", "b"] }.
  if (!isObject(value) || Array.isArray(value)) return { ideal: part(value, path) };
  return { exact: part(value.exact, `${path}.exact`), ideal: part(value.ideal, `${path}.ideal`) };
}

const toDouble: Convert<number> = (value, path) => {
  if (!isGiven(value)) return undefined;
  // Number also reads numeric texts, so "30" gives 30, while "wide" gives NaN and is refused along
  // with infinite values.
  const number = Number(value);
  if (!Number.isFinite(number)) throw new Error(`${path}: not a number`);
  return number;
};

const toInteger: Convert<number> = (value, path) => {
  const number = toDouble(value, path);
  // Fractions are rounded to the nearest whole number: 1279.6 becomes 1280.
  return number === undefined ? undefined : Math.round(number);
};

/**
 * False is an answer of its own and must not be mistaken for a missing value.
 */
const toFlag: Convert<boolean> = (value) => (isGiven(value) ? !!value : undefined);

function toConstraintStringList(value: unknown, path: string): readonly string[] | undefined {
  const refused = 'Only string values or arrays allowed in constraint array';
  if (!isGiven(value)) return undefined;
  if (typeof value === 'string') return [value];
  if (!Array.isArray(value)) throw new Error(`${path}: ${refused}`);
  // The first item that is no text gives its index to the message: ["a", 1] fails at "[1]".
  const wrong = value.findIndex((item) => typeof item !== 'string');
  if (wrong >= 0) throw new Error(`${path}[${wrong}]: ${refused}`);
  return value;
}
