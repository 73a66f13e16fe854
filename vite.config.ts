import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { licences } from './scripts/licences.mjs';
import { buildConstants } from './scripts/settings.mjs';
import { testFilter } from './scripts/testFilter.mjs';

export default defineConfig({
  // A missing file is an error, not the start page.
  appType: 'mpa',
  plugins: [react(), testFilter(), licences()],
  define: buildConstants(),
  server: { host: '127.0.0.1', port: 5173, strictPort: true },
  build: {
    outDir: 'dist',
    emptyOutDir: true,
    chunkSizeWarningLimit: 2000,
    rolldownOptions: {
      // The decoder of packed models and Lua's parser read files in Node only.
      onLog: (level, log, report) => {
        const isForNode = /" has been externalized.*(draco3d|wasmoon)/.test(log.message);
        if (!isForNode) report(level, log);
      },
    },
  },
});
