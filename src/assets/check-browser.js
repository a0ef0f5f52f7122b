// Browsers that are too old can't even read the application, so this file keeps to what they know.
if (!window.CSS || !CSS.supports('color', 'light-dark(red, red)') || !('withResolvers' in Promise)) {
  document.body.style.cssText = 'padding: 10%; font: large sans-serif; white-space: pre-line';
  document.body.textContent =
    'Dieser Browser wird nicht unterstützt. Wir empfehlen die Verwendung von Firefox oder Chrome.\n\n' +
    'This browser is not supported. We recommend using Firefox or Chrome.';
}
