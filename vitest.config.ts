import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { findProgram } from './scripts/systemPrograms.mjs';

// Tests encrypt with a key of their own, so they never depend on the local one.
// A busy machine needs longer than the usual second for what a test waits for.
const patience = {
  setupFiles: [fileURLToPath(new URL('ui/testing/patience.ts', import.meta.url))],
  expect: { poll: { timeout: 20_000 } },
};

const define = { __KELVRA_PACKAGE_KEY__: JSON.stringify('0123456789abcdef0123456789abcdef') };

// The real module starts a download when plain Node imports it.
const resolve = {
  alias: { electron: fileURLToPath(new URL('platform/desktop/electron.ts', import.meta.url)) },
};

export default defineConfig({
  test: {
    projects: [
      {
        define: { ...define },
        resolve,
        test: {
          ...patience,
          name: 'node',
          environment: 'node',
          testTimeout: 30_000,
          include: ['**/*.test.{ts,tsx}'],
          exclude: ['**/node_modules/**', 'dist/**', '**/*.browser.test.*', 'e2e/**'],
        },
      },
      {
        define: { ...define },
        plugins: [react()],
        // Found late, a dependency would make Vite bundle anew in mid-run and load React twice.
        optimizeDeps: {
          include: [
            'react',
            'react-dom',
            'react-dom/client',
            'react/jsx-runtime',
            'react/jsx-dev-runtime',
            'zustand',
            'zustand/vanilla',
            'lucide-react',
            'draco3d/draco_decoder_nodejs.js',
            'fflate',
            'meshoptimizer/decoder',
            'three',
            'three/addons/controls/TransformControls.js',
            'three/addons/environments/RoomEnvironment.js',
            'three/addons/loaders/GLTFLoader.js',
            'three/addons/utils/SkeletonUtils.js',
            '@react-three/drei',
            '@react-three/fiber',
            '@codemirror/commands',
            '@codemirror/language',
            '@codemirror/legacy-modes/mode/clike',
            '@codemirror/legacy-modes/mode/lua',
            '@codemirror/search',
            '@codemirror/state',
            '@codemirror/view',
            '@lezer/highlight',
          ],
        },
        test: {
          ...patience,
          name: 'browser',
          include: ['**/*.browser.test.{ts,tsx}'],
          exclude: ['**/node_modules/**', 'dist/**'],
          testTimeout: 30_000,
          // Pages side by side share one software renderer and the focus: in turn they are faster.
          fileParallelism: false,
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({
              launchOptions: {
                executablePath: findProgram('chromium'),
                args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--disable-quic'],
              },
            }),
            instances: [{ browser: 'chromium', viewport: { width: 1280, height: 800 } }],
          },
        },
      },
      {
        define: { ...define },
        test: {
          name: 'e2e',
          environment: 'node',
          include: ['e2e/**/*.test.ts'],
          expect: { poll: { timeout: 240_000 } },
          testTimeout: 600_000,
          hookTimeout: 600_000,
          fileParallelism: false,
        },
      },
    ],
  },
});
