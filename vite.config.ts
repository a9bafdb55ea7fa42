import { defineConfig } from 'vite';

export default defineConfig({
  build: { rollupOptions: { input: { fyn5: 'fyn5/index.html' } } },
  server: { port: 8080, strictPort: true },
  preview: { port: 8080, strictPort: true },
});
