const lengths = [1000, 60_000, 3_600_000];

/** Durations as on a clock: "1:30" is a minute and a half, "2:00:00" two hours, "0:01.500" has milliseconds. */
export const DurationTextHelper = {
  /** In milliseconds; nothing for a text that is no duration. */
  parse(text: string): number | undefined {
    const [, sign, clock = '', fraction = ''] =
      /^(-?)(\d+(?::\d{1,2}){0,2})(?:[.,](\d{1,3}))?$/.exec(text.trim()) ?? [];
    if (!clock) return undefined;
    const parts = clock.split(':').reverse();
    const whole = parts.reduce((sum, part, i) => sum + Number(part) * (lengths[i] ?? 0), 0);
    const msecs = whole + Number(fraction.padEnd(3, '0'));
    return sign ? -msecs : msecs;
  },

  format(msecs: number): string {
    const total = Math.abs(Math.round(msecs));
    const two = (value: number) => String(Math.floor(value)).padStart(2, '0');
    const [hours, minutes, seconds] = [total / 3_600_000, (total / 60_000) % 60, (total / 1000) % 60];
    const clock = hours >= 1 ? `${Math.floor(hours)}:${two(minutes)}` : `${Math.floor(minutes)}`;
    const fraction = total % 1000 ? `.${String(total % 1000).padStart(3, '0')}` : '';
    return `${msecs < 0 ? '-' : ''}${clock}:${two(seconds)}${fraction}`;
  },
};
