import { asDownload, withParameter } from './file-address';

/** Telephones record in ways that no browser can play, so the server is asked for one that all of them know. */
export function playableSound(url: string): string {
  if (!/^https?:/.test(url)) return url;
  const shown = url.replace('download=true', 'download=false');
  return shown.includes('forceWav') ? shown : withParameter(shown, 'forceWav=hd&mp3=true');
}

export const soundFile = (url: string): string => asDownload(playableSound(url));
