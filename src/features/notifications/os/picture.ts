import type { AvatarInfoService } from '#features/people/contract/avatar-info';
import { PromiseHelper } from '#foundation/contract/promises';

/** Who calls may hang up before a picture has come. */
const pictureMsecs = 500;

/** Enough for the finest screens. */
const pixels = 96;

/** Finds somebody's picture for the system: browsers show any, the desktop's notifications only small PNGs. */
export function pictureFinder(
  avatars: Pick<AvatarInfoService, 'getAvatarInfo'>,
  onlyPng: boolean,
): (personId?: number, jid?: string) => Promise<string | undefined> {
  return async (personId, jid) => {
    const find = async () => {
      const known = await avatars.getAvatarInfo(personId, jid, { timeoutMsecs: pictureMsecs });
      return known?.avatarUrl && onlyPng ? drawPng(known.avatarUrl) : known?.avatarUrl;
    };
    return PromiseHelper.timeoutPromise(find(), pictureMsecs).catch(() => undefined);
  };
}

async function drawPng(url: string): Promise<string> {
  const image = new Image();
  image.crossOrigin = 'use-credentials';
  await new Promise((resolve, reject) => {
    image.onload = resolve;
    image.onerror = reject;
    image.src = url;
  });
  const canvas = Object.assign(document.createElement('canvas'), { width: pixels, height: pixels });
  const { naturalWidth: width, naturalHeight: height } = image;
  const side = Math.min(width, height);
  const [left, top] = [(width - side) / 2, (height - side) / 2];
  canvas.getContext('2d')?.drawImage(image, left, top, side, side, 0, 0, pixels, pixels);
  return canvas.toDataURL();
}
