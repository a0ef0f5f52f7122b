import * as differences from './equality/differences';
import * as equality from './equality/equals';
import * as presence from './equality/presence';

/** Deep equality in which absent equals null; the one test for "has it changed?". */
export const EqualityHelper = { ...equality, ...presence, ...differences };
