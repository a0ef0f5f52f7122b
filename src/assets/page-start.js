// Runs long before the application, in browsers that may be too old to read it: this file keeps to what they know.
if (!window.CSS || !CSS.supports('color', 'light-dark(red, red)') || !('withResolvers' in Promise)) {
  document.body.style.cssText = 'padding: 10%; font: large sans-serif; white-space: pre-line';
  document.body.textContent =
    'Dieser Browser wird nicht unterstützt. Wir empfehlen die Verwendung von Firefox oder Chrome.\n\n' +
    'This browser is not supported. We recommend using Firefox or Chrome.';
} else {
  try {
    // Nobody who chose other colours than the system's shall be dazzled while the page loads.
    const mode = localStorage.getItem('appDarkMode');
    if (/^(Dark|Light)$/.test(mode)) document.documentElement.className = mode.toLowerCase().concat('Mode');
  } catch (_ignored) {
    // This browser keeps nothing.
  }
}
