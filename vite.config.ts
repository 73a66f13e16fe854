import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { buildConstants } from './scripts/settings.mjs';

export default defineConfig({
  plugins: [react()],
  define: buildConstants(),
  server: { host: '127.0.0.1', port: 5173, strictPort: true },
  build: { outDir: 'dist', emptyOutDir: true, chunkSizeWarningLimit: 2000 },
});
