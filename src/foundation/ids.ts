import { isValidNumberId } from './equality/presence';

/** The server numbers its objects from 1; ids that come from elsewhere may be texts. */
export const IdHelper = {
  valid(id: unknown): boolean {
    return typeof id === 'number' ? isValidNumberId(id) : typeof id === 'string' && id.trim() !== '';
  },

  /** Whatever is no usable id becomes a number that no object has. */
  asNumber(id: unknown): number {
    if (typeof id === 'number') return isValidNumberId(id) ? id : 0;
    const number = typeof id === 'string' ? Number.parseInt(id, 10) : -1;
    return number > 0 ? number : -1;
  },
};
