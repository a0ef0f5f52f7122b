/**
 * Makes the installers of the desktop application for this system, in dist/installers; whatever is given goes to
 * electron-builder, which also describes how to name the certificate that signs them.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { edition, productVersion } from './product.ts';
import { run } from './run-command.ts';

const homepage = `https://${edition.makerHost}`;
const entitlements = 'dist/installers/entitlements.plist';

const config = {
  // Windows finds notifications and task bar buttons by it.
  appId: `com.${edition.id}.desktop.app`,
  productName: edition.name,
  artifactName: `${edition.id}-\${version}-\${arch}.\${ext}`,
  extraMetadata: {
    name: edition.id,
    version: productVersion(),
    description: `${edition.name} for the desktop`,
    author: { name: edition.name, email: edition.contactEmail },
    homepage,
  },
  directories: { output: 'dist/installers' },
  // The Node that developers work with is none of the application's.
  files: [
    'package.json',
    'dist/{host,ui}/**',
    '!**/*.map',
    '!node_modules/node-{linux,win,darwin,bin}-*{,/**}',
  ],
  icon: 'src/assets/branding/icon.png',
  // What needs compiling comes compiled.
  npmRebuild: false,
  protocols: { name: edition.name, schemes: [edition.id, 'tel', 'callto', 'sip'] },
  // An installed application asks the server that it works with; what stands here makes the index of the versions.
  publish: { provider: 'generic', url: `${homepage}/frontend/application` },
  win: { target: 'nsis' },
  linux: { target: ['AppImage', 'deb'], category: 'Network' },
  mac: {
    target: ['dmg', 'zip'],
    category: 'public.app-category.business',
    entitlements,
    entitlementsInherit: entitlements,
    extendInfo: {
      NSMicrophoneUsageDescription: 'So that others hear you in calls.',
      NSCameraUsageDescription: 'So that others see you in video calls.',
      NSAppleEventsUsageDescription: 'To find callers among your contacts.',
    },
  },
};

const rights = [
  'cs.allow-jit',
  'cs.disable-library-validation',
  'device.audio-input',
  'device.camera',
  'automation.apple-events',
];

await run('npm', ['run', '-s', 'build', '--', '--release']);
mkdirSync('dist/installers', { recursive: true });
writeFileSync(
  entitlements,
  `<?xml version="1.0" encoding="UTF-8"?>
<plist version="1.0"><dict>${rights.map((right) => `<key>com.apple.security.${right}</key><true/>`).join('')}</dict></plist>
`,
);
writeFileSync('dist/installers/config.json', JSON.stringify(config));
const builder = ['exec', '--yes', '--', 'electron-builder@26', '--config=dist/installers/config.json'];
await run('npm', [...builder, ...process.argv.slice(2)]);
