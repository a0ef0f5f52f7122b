/** So many rows are added up one by one; all others, a block at a time. */
const blockSize = 128;

/**
 * Where the rows of a long list stand. Their heights are guessed until they have been on the page, so they change all the
 * time while somebody scrolls.
 */
export class Offsets {
  private readonly indexes: ReadonlyMap<string, number>;
  private readonly heights: Float64Array;
  /** The top of the first row of each block. */
  private readonly blocks: Float64Array;

  constructor(
    private readonly keys: readonly string[],
    heightOf: (index: number) => number,
  ) {
    this.indexes = new Map(keys.map((key, index) => [key, index]));
    this.heights = Float64Array.from(keys, (_, index) => heightOf(index));
    this.blocks = new Float64Array(Math.floor(keys.length / blockSize) + 1);
    for (let block = 1; block < this.blocks.length; block++) {
      const rows = this.heights.subarray((block - 1) * blockSize, block * blockSize);
      this.blocks[block] = rows.reduce((sum, height) => sum + height, this.blocks[block - 1]!);
    }
  }

  get total(): number {
    return this.top(this.keys.length);
  }

  top(index: number): number {
    const end = Math.min(Math.max(index, 0), this.keys.length);
    const block = Math.floor(end / blockSize);
    let top = this.blocks[block]!;
    for (let row = block * blockSize; row < end; row++) top += this.heights[row]!;
    return top;
  }

  setHeight(key: string, height: number): void {
    const index = this.indexes.get(key);
    if (index === undefined) return;
    const difference = height - this.heights[index]!;
    this.heights[index] = height;
    const next = Math.floor(index / blockSize) + 1;
    for (let block = next; block < this.blocks.length; block++) this.blocks[block]! += difference;
  }

  indexOf(key: string): number | undefined {
    return this.indexes.get(key);
  }

  keyAt(index: number): string | undefined {
    return this.keys[index];
  }

  /** The row that covers a position; outside the list, the nearest one. */
  indexAt(position: number): number {
    let block = this.blocks.length - 1;
    while (block > 0 && (this.blocks[block]! > position || block * blockSize >= this.keys.length)) block--;
    let index = block * blockSize;
    let bottom = this.blocks[block]! + (this.heights[index] ?? 0);
    while (bottom <= position && index < this.keys.length - 1) bottom += this.heights[++index]!;
    return index;
  }
}

/** What stays in its place while everything around it changes. */
export interface Anchor {
  readonly key: string;
  /** How far the row has disappeared at the top; negative while it stands below. */
  readonly offset: number;
}

export function anchorAt(offsets: Offsets, position: number): Anchor | undefined {
  // The first row only names a day, more of which may arrive right below it.
  const index = Math.max(1, offsets.indexAt(position));
  const key = offsets.keyAt(index);
  return key === undefined ? undefined : { key, offset: position - offsets.top(index) };
}

/** Nothing when the anchor's row has gone. */
export function positionOf(offsets: Offsets, { key, offset }: Anchor): number | undefined {
  const index = offsets.indexOf(key);
  return index === undefined ? undefined : offsets.top(index) + offset;
}
