// Browsers that are too old can't even read the application, so this file keeps to what they know.
(function () {
  if (window.CSS && CSS.supports('color', 'light-dark(red, red)') && 'withResolvers' in Promise) return;
  function say(tag, text) {
    var element = document.createElement(tag);
    element.textContent = text;
    document.body.appendChild(element);
  }
  document.body.textContent = '';
  document.body.style.cssText = 'padding: 10%; font-family: sans-serif';
  say('h1', 'Dieser Browser wird nicht unterstützt. This browser is not supported.');
  say('p', 'Wir empfehlen die Verwendung von: We recommend using:');
  say('p', 'Firefox, Chrome');
})();
