import { defineConfig } from 'vitest/config'
import { STEP_LIMIT_MS, TEST_LIMIT_MS } from './packages/testing/src/limits.ts'

export default defineConfig({
  test: {
    include: ['{apps,packages,tools,tests,web}/**/*.test.{ts,tsx}'],
    exclude: ['**/node_modules/**', '**/dist/**', '**/.local/**'],
    globalSetup: 'packages/testing/src/page-builds.ts',
    testTimeout: TEST_LIMIT_MS,
    hookTimeout: TEST_LIMIT_MS,
    expect: { poll: { timeout: STEP_LIMIT_MS } },
  },
})
