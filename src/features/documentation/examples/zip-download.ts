import type { AsyncZipOptions, AsyncZippable } from 'fflate';
import { downloadBlob } from '#ui/frame/shared/download';

export interface ZipText {
  readonly name: string;
  /** "json", "csv", or anything else for plain text. */
  readonly format: string;
  readonly data: unknown;
}

export interface ZipAsset {
  readonly url: string;
  /** The end of the address, unless given. */
  readonly name?: string;
}

export interface ZipDownload {
  readonly downloadName?: string;
  readonly texts?: readonly ZipText[];
  readonly assets?: readonly ZipAsset[];
  readonly folderInZip?: string;
  /** From 0 for speed to 9 for size. */
  readonly zipLevel?: number | null;
}

const mimeTypes: Readonly<Record<string, string>> = { json: 'application/json', csv: 'text/csv' };

/** Packs texts and files into one archive and offers it to the user. */
export const ZipDownloadHelper = {
  async download({
    downloadName,
    texts = [],
    assets = [],
    folderInZip,
    zipLevel,
  }: ZipDownload): Promise<void> {
    if (!texts.length && !assets.length) throw new Error('No content specified (texts/assets).');
    const encoder = new TextEncoder();
    const written = texts.map(
      (text) => [text.name, encoder.encode(ZipDownloadHelper.serializeText(text)[0])] as const,
    );
    const entries = [...written, ...(await Promise.all(assets.map(fetchAsset)))];
    const folder = folderInZip ? `${folderInZip}/` : '';
    const content = Object.fromEntries(entries.map(([name, bytes]) => [folder + name, bytes]));
    const archive = await pack(content, { level: levelOf(zipLevel ?? 6) });
    const name = downloadName || 'download.zip';
    await ZipDownloadHelper.triggerDownload(
      new Blob([archive as BlobPart], { type: 'application/zip' }),
      /\.zip$/i.test(name) ? name : `${name}.zip`,
    );
  },

  serializeText({
    format,
    data,
  }: Pick<ZipText, 'format' | 'data'>): readonly [content: string, type: string] {
    const content = format === 'json' ? JSON.stringify(data, undefined, 2) : String(data ?? '');
    return [content, `${mimeTypes[format] ?? 'text/plain'};charset=utf-8`];
  },

  guessNameFromUrl(url: string): string {
    const base = globalThis.location?.href ?? 'http://localhost';
    const path = URL.parse(url, base)?.pathname ?? url;
    return path.split('/').filter(Boolean).at(-1) ?? 'file';
  },

  triggerDownload: downloadBlob,
};

async function fetchAsset({ url, name }: ZipAsset): Promise<readonly [name: string, bytes: Uint8Array]> {
  const answer = await fetch(url);
  if (!answer.ok) throw new Error(`Failed to load asset: ${url} (${answer.status})`);
  return [name ?? ZipDownloadHelper.guessNameFromUrl(url), new Uint8Array(await answer.arrayBuffer())];
}

function levelOf(wanted: number): AsyncZipOptions['level'] {
  const level = wanted === Number.POSITIVE_INFINITY ? 9 : Number.isFinite(wanted) ? wanted : 0;
  return Math.round(Math.min(9, Math.max(0, level))) as AsyncZipOptions['level'];
}

async function pack(content: AsyncZippable, options: AsyncZipOptions): Promise<Uint8Array> {
  const { zip } = await import('fflate');
  return new Promise((resolve, reject) =>
    zip(content, options, (error, archive) => (error ? reject(error) : resolve(archive))),
  );
}
