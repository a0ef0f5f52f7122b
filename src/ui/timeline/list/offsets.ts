/** Where the rows of a long list stand; the heights of most of them are only guessed. */
export class Offsets {
  private readonly indexes: ReadonlyMap<string, number>;
  private readonly tops: Float64Array;

  constructor(
    private readonly keys: readonly string[],
    heightOf: (index: number) => number,
  ) {
    this.indexes = new Map(keys.map((key, index) => [key, index]));
    this.tops = new Float64Array(keys.length + 1);
    for (let index = 0; index < keys.length; index++) {
      this.tops[index + 1] = this.tops[index]! + heightOf(index);
    }
  }

  get total(): number {
    return this.tops.at(-1)!;
  }

  top(index: number): number {
    return this.tops[Math.min(Math.max(index, 0), this.keys.length)]!;
  }

  height(index: number): number {
    return this.top(index + 1) - this.top(index);
  }

  indexOf(key: string): number | undefined {
    return this.indexes.get(key);
  }

  keyAt(index: number): string | undefined {
    return this.keys[index];
  }

  /** The row that covers a position; outside the list, the nearest one. */
  indexAt(position: number): number {
    let low = 0;
    let high = this.keys.length - 1;
    while (low < high) {
      const middle = (low + high + 1) >> 1;
      if (this.tops[middle]! <= position) low = middle;
      else high = middle - 1;
    }
    return low;
  }
}

/** What stays in its place while everything around it changes. */
export interface Anchor {
  readonly key: string;
  /** How far the row has disappeared at the top; negative while it stands below. */
  readonly offset: number;
}

export function anchorAt(offsets: Offsets, position: number): Anchor | undefined {
  const index = offsets.indexAt(position);
  const key = offsets.keyAt(index);
  return key === undefined ? undefined : { key, offset: position - offsets.top(index) };
}

/** Nothing when the anchor's row has gone. */
export function positionOf(offsets: Offsets, { key, offset }: Anchor): number | undefined {
  const index = offsets.indexOf(key);
  return index === undefined ? undefined : offsets.top(index) + offset;
}
