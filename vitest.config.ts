import angular from '@analogjs/vite-plugin-angular';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    fsModuleCache: false,
    // Many tests provoke warnings on purpose.
    silent: 'passed-only',
    // The first test of a file also waits for what it loads, on a machine that does other things besides.
    testTimeout: 60_000,
    setupFiles: ['tools/test-patience.ts'],
    projects: [
      {
        extends: true,
        test: {
          name: 'node',
          environment: 'node',
          pool: 'threads',
          include: ['{src/{foundation,api,host,assets},practice-server,electron-standin,tools}/**/*.spec.ts'],
        },
      },
      {
        extends: true,
        plugins: [angular({ tsconfig: 'tsconfig.json', fastCompile: true })],
        test: {
          name: 'ui',
          environment: 'happy-dom',
          css: true,
          include: ['src/{ui,features,shell}/**/*.spec.ts'],
          setupFiles: ['src/ui/test-setup.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'e2e',
          environment: 'node',
          include: ['e2e/**/*.spec.ts'],
          globalSetup: 'e2e/support/browser.ts',
          // Each of its steps has a limit of its own.
          testTimeout: 600_000,
          hookTimeout: 150_000,
          // A page answers in no time, except on a machine that does other things besides.
          expect: { poll: { timeout: 60_000 } },
          // Each file starts a server of its own and opens several windows.
          maxWorkers: 6,
          isolate: false,
        },
      },
    ],
  },
});
