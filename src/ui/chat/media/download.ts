/** Fetches a file as if its link had been clicked; the server's name for it wins over ours. */
export function downloadFromUrl(url: string, name = url.split('/').pop()?.split('?', 1)[0] ?? ''): void {
  const link = document.createElement('a');
  link.href = url;
  link.download = name;
  link.rel = 'noopener';
  document.body.append(link);
  link.click();
  link.remove();
}
