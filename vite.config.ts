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
      // The decoder of packed models reads files in Node only.
      onLog: (level, log, report) => {
        if (!/"node:fs" has been externalized.*draco3d/.test(log.message)) report(level, log);
      },
    },
  },
});
