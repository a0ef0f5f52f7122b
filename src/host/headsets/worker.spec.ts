import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from 'esbuild';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { headsetIntegrationDescription } from '../contract/headsets';
import { logStore } from '../log-store';
import { startWorkerService } from '../service-worker';
import { HeadsetIntegrationImpl } from './shared/headset-integration';
import { tellOfAudio } from './shared/testing';

/** A maker's library with one headset, which takes everything down when it is muted. */
const library = `
const done = async () => {};
const crash = async () => setImmediate(() => { throw new Error('broken library'); });
const headset = { deviceId: '1', deviceName: 'WH62', setRingAsync: done, setMuteAsync: crash };
export const initSdk = async () => ({
  getSDKVersionAsync: async () => '1.2',
  firseScanForDeviceDoneAsync: done,
  RegEvent: (name, handler) => name === 'attach' && handler(headset),
});`;

const folder = mkdtempSync(join(tmpdir(), 'headset-worker-'));
const program = join(folder, 'headset-worker.mjs');

beforeAll(async () => {
  const installed = join(folder, 'node_modules', 'yealink-sdk');
  mkdirSync(installed, { recursive: true });
  writeFileSync(join(installed, 'package.json'), '{ "type": "module", "exports": "./index.js" }');
  writeFileSync(join(installed, 'index.js'), library);
  const entryPoints = ['src/host/headsets/worker.ts'];
  await build({ entryPoints, outfile: program, bundle: true, platform: 'node', format: 'esm' });
}, 30_000);
afterAll(() => rmSync(folder, { recursive: true }));

it('a driver that crashes in its thread takes only its own headsets along', async () => {
  const { service, ended } = startWorkerService(headsetIntegrationDescription, {
    file: pathToFileURL(program).href,
    name: 'worker-test',
    logOrigin: 'WYD',
    data: { name: 'YEALINK', appName: 'App' },
  });
  const headsets = new HeadsetIntegrationImpl();
  headsets.registerDriver('YEALINK', service);
  void ended.then(() => headsets.removeDriver('YEALINK'));
  await tellOfAudio(headsets, 'WH62');
  await headsets.headsetList.awaitChecked((list) => list.headsets[0]?.headsetId === 'YEALINK1');
  expect(logStore.getLogMessages().join()).toMatch(/Info WYD .*SDK version 1\.2/);

  await headsets.setActiveHeadsetId('YEALINK1');
  void headsets.setMute(true);
  await headsets.headsetList.awaitChecked((list) => !list.headsets.length);
  expect(logStore.getLogMessages().join()).toContain('broken library');
  expect(await headsets.callOpen(true)).toBe(false);
}, 30_000);
