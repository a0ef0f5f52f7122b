let closed = false;

/** An outside starter shows a picture until our first window is there; it tells us its process. */
export function closeExternalSplashIfAny(pid = Number(process.env.ORVANE_SPLASH_PID)): void {
  if (closed) return;
  closed = true;
  if (!Number.isInteger(pid) || pid <= 0) return;
  try {
    process.kill(pid);
  } catch {
    // has ended by itself
  }
}
