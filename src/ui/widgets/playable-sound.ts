import { asDownload, withParameters } from './file-address';

/** Telephones record in ways that no browser can play, so the server is asked for one that all of them know. */
export function playableSound(url: string): string {
  const given = URL.parse(url)?.searchParams;
  return withParameters(url, {
    ...(given?.has('download') && { download: 'false' }),
    ...(!given?.has('forceWav') && { forceWav: 'hd', mp3: 'true' }),
  });
}

export const soundFile = (url: string): string => asDownload(playableSound(url));
