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

/** Offers something that was made here as a file. */
export async function downloadBlob(blob: Blob, name: string): Promise<void> {
  const url = URL.createObjectURL(blob);
  try {
    downloadFromUrl(url, name);
    // The browser takes the file over before its address goes.
    await new Promise((resolve) => setTimeout(resolve));
  } finally {
    URL.revokeObjectURL(url);
  }
}
