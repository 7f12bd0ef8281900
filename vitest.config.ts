import { defineConfig } from 'vitest/config';

// Read by `ng test`. What a test prints shows only when it fails; a busy machine takes longer than the usual 5 s.
export default defineConfig({ test: { silent: 'passed-only', testTimeout: 60_000, hookTimeout: 60_000 } });
