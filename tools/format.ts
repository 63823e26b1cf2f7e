// Formats the project, sorts its imports, and tells what else the linter finds.
import { runPackage } from './project.ts'

await runPackage('@biomejs/biome', ['check', '--write', '--error-on-warnings', '.'])
