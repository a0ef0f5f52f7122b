/** Pieces of a text and their length; joined only when the text is asked for. */
export class StringBuilder {
  private readonly pieces: string[] = [];
  length = 0;

  constructor(...pieces: (string | undefined)[]) {
    this.push(...pieces);
  }

  push(...pieces: (string | undefined)[]): this {
    for (const piece of pieces) {
      this.pieces.push(piece ?? '');
      this.length += piece?.length ?? 0;
    }
    return this;
  }

  /** Cuts the piece that does not fit; false when there is no room for more. */
  pushLimited(limit: number, ...pieces: (string | undefined)[]): boolean {
    for (const piece of pieces) {
      const room = limit - this.length - ELLIPSIS.length;
      if ((piece?.length ?? 0) > room) {
        this.push(piece?.slice(0, Math.max(room, 0)), ELLIPSIS);
        return false;
      }
      this.push(piece);
    }
    return true;
  }

  toString(): string {
    return this.pieces.join('');
  }
}

const ELLIPSIS = '...';
