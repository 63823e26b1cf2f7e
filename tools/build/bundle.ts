import { basename, extname, join } from 'node:path'
import { build } from 'vite'
import { projectRoot } from '../project.ts'
import { bundledNotices } from './notices.ts'
import { pageDefinitions, portalHost } from './settings.ts'

/** Bundles a module that runs under Node into one file of the same name. */
export async function bundleModule(
  entry: string,
  outDir: string,
  external: string[] = [],
  format: 'js' | 'cjs' = 'js',
): Promise<void> {
  const name = basename(entry, extname(entry))
  await build({
    configFile: false,
    plugins: [bundledNotices(`${name}.licenses.txt`)],
    logLevel: 'warn',
    root: projectRoot,
    define: { 'process.env.MARLOX_PORTAL_HOST': JSON.stringify(portalHost) },
    ssr: { noExternal: true, external, target: 'node' },
    build: {
      ssr: entry,
      outDir: join(projectRoot, outDir),
      emptyOutDir: false,
      target: 'node24',
      minify: false,
      rolldownOptions: {
        output: {
          entryFileNames: `${name}.${format}`,
          format: format === 'cjs' ? 'cjs' : 'es',
          codeSplitting: false,
        },
      },
    },
  })
}

/** Builds a page with its own configuration. */
export async function bundlePage(folder: string, outDir: string): Promise<void> {
  await build({
    root: join(projectRoot, folder),
    logLevel: 'warn',
    define: pageDefinitions,
    build: { outDir: join(projectRoot, outDir), emptyOutDir: true },
  })
}

/** Bundles a script that pages load by its address into one module file of the same name. */
export async function bundleScript(entry: string, outDir: string): Promise<void> {
  await build({
    configFile: false,
    plugins: [bundledNotices()],
    logLevel: 'warn',
    root: projectRoot,
    define: pageDefinitions,
    publicDir: false,
    build: {
      lib: { entry, formats: ['es'], fileName: () => `${basename(entry, extname(entry))}.js` },
      outDir: join(projectRoot, outDir),
      emptyOutDir: true,
    },
  })
}
