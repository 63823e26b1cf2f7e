// Runs the named test files and no other check: `npm run test:file packages/thermal-core/src/engine/vapor.test.ts`.
import { runPackage } from './project.ts'

await runPackage('vitest', ['run', ...process.argv.slice(2)])
