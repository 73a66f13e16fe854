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
  build: { outDir: 'dist', emptyOutDir: true, chunkSizeWarningLimit: 2000 },
});
