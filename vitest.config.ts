import { defineConfig } from 'vitest/config';

// Read by `ng test`: shows what a test prints only when it fails.
export default defineConfig({ test: { silent: 'passed-only' } });
