import { strFromU8, unzipSync } from 'fflate';
import { afterEach, expect, it, vi } from 'vitest';
import { type ZipDownload, ZipDownloadHelper } from './zip-download';

afterEach(() => vi.restoreAllMocks());

async function download(request: ZipDownload) {
  const offer = vi.spyOn(ZipDownloadHelper, 'triggerDownload').mockResolvedValue();
  await ZipDownloadHelper.download(request);
  const [blob, name] = offer.mock.calls[0]!;
  const files = unzipSync(new Uint8Array(await blob.arrayBuffer()));
  return {
    name,
    files: Object.fromEntries(Object.entries(files).map(([file, bytes]) => [file, strFromU8(bytes)])),
  };
}

it('packs texts and files into one folder', async () => {
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('picture'));
  const texts = [
    { name: 'a.json', format: 'json', data: { a: 1 } },
    { name: 'b.txt', format: 'txt', data: undefined },
  ];
  const assets = [{ url: 'assets/color.png' }, { url: 'assets/x.png', name: 'outline.png' }];
  expect(await download({ downloadName: 'plugin.ZIP', folderInZip: 'app', texts, assets })).toEqual({
    name: 'plugin.ZIP',
    files: {
      'app/a.json': '{\n  "a": 1\n}',
      'app/b.txt': '',
      'app/color.png': 'picture',
      'app/outline.png': 'picture',
    },
  });
});

it('offers nothing when a file is missing or there is nothing to pack', async () => {
  const offer = vi.spyOn(ZipDownloadHelper, 'triggerDownload');
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('', { status: 404 }));
  await expect(ZipDownloadHelper.download({ assets: [{ url: 'a.png' }] })).rejects.toThrow(
    'Failed to load asset: a.png (404)',
  );
  await expect(ZipDownloadHelper.download({})).rejects.toThrow('No content specified (texts/assets).');
  expect(offer).not.toHaveBeenCalled();
});

it.each([
  ['assets/color.png', 'color.png'],
  ['https://a.example/folder/?x=1', 'folder'],
  ['https://a.example/', 'file'],
])('names %s %s', (url, name) => {
  expect(ZipDownloadHelper.guessNameFromUrl(url)).toBe(name);
});
