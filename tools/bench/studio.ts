/**
 * The ventilation studio's built page: the script time of one pointer frame, from the event to React's commit and
 * without the renderer; what a hover rebuilds; opening a large project; what the renderer holds after many edits; and
 * whether React rests when the user does.
 */
import type { ProjectFile } from '@marlox/ventilation-core'
import type { Mesh, MeshBasicMaterial } from 'three'
import { underlay, walledOffice } from '../../apps/ventilation/src/testing/projects.ts'
import { button, chooseProjectFile, openStudioPage } from '../../apps/ventilation/src/testing/studio-page.ts'
import { roomLattice, tower } from '../../packages/ventilation-core/src/testing/large-projects.ts'
import { installProbe } from '../studio-probe.ts'

type Place = [x: number, y: number, z: number]

const DUCT_COUNTS = [500, 5_000]
/** Along the top of the first storey's branches. */
const OVER_DUCTS: [Place, Place] = [
  [3, 5, 3],
  [60, 15, 3],
]

/**
 * All functions below work on this one page, so the tool, the view and the project that one step
 * leaves behind are where the next begins.
 */
const studio = await openStudioPage()
const { page } = studio
page.setDefaultTimeout(120_000)
// An init script runs on each later load, ahead of the page's own scripts, so it has to be
// registered before the first open().
await page.addInitScript(installProbe)

/** Gives the time from the choice of the file to the frame that holds the project, ms. */
async function open(project: ProjectFile): Promise<number> {
  await studio.open()
  const opening = await page.evaluateHandle(() => {
    probe.drawing = false
    // The project counts as shown once the number of meshes differs from this one, so it must
    // differ from what the page shows before the choice.
    const before = probe.meshes().length
    // A capturing listener on the window hears the change before the page's own handlers, so their
    // work on the file falls within the time.
    const chosen = new Promise<number>(resolve =>
      addEventListener('change', () => resolve(performance.now()), true),
    )
    const ms = chosen.then(async chosenAt => {
      while (probe.meshes().length === before) await new Promise(requestAnimationFrame)
      return performance.now() - chosenAt
    })
    // The promise is wrapped in an object because evaluateHandle waits for a bare one. That would
    // block here, as the file is chosen only after this call returns.
    return { ms }
  })
  await chooseProjectFile(page, JSON.stringify(project))
  const ms = await opening.evaluate(({ ms }) => ms)
  await page.keyboard.press('v')
  await button(page, 'Уместить всё').click()
  await page.getByText(/Открыт из файла|Сохранено локально/).waitFor()
  return ms
}

async function press(place: Place): Promise<void> {
  // The point is projected after a frame has passed, so that a view that has just changed is
  // already in place. Unlike the moves in sweep, this is a real mouse click.
  await page.mouse.click(
    ...(await page.evaluate(place => probe.frame().then(() => probe.onPage(...place)), place)),
  )
}

/** Median and slowest tenth of the frames in which the pointer travels between two model points, ms. */
function sweep([from, to]: [Place, Place], frames = 90): Promise<string> {
  return page.evaluate(
    async ([from, to, frames]) => {
      await probe.frame()
      const [[x0, y0], [x1, y1]] = [probe.onPage(...from), probe.onPage(...to)]
      const times: number[] = []
      for (let step = 0; step < frames; step++) {
        // A fresh task before each move lets work left over from the last frame finish outside the
        // measured time.
        await new Promise(resolve => setTimeout(resolve))
        const start = performance.now()
        probe.pointer('pointermove', x0 + ((x1 - x0) * step) / frames, y0 + ((y1 - y0) * step) / frames)
        await probe.frame()
        times.push(performance.now() - start)
      }
      // The first third is warm-up and is dropped. Of 90 frames 60 remain, and the sorted times at
      // 30 and 54 are printed; of 9 frames 6 remain, and it is those at 3 and 5.
      const sorted = times.slice(frames / 3).sort((a, b) => a - b)
      return [0.5, 0.9].map(share => sorted[Math.floor(sorted.length * share)]!.toFixed(1)).join(' / ')
    },
    [from, to, frames] as const,
  )
}

/** The pointer goes from one duct to another and back; the first hover has made the blue that it needs. */
function hoverChanges(first: Place, second: Place): Promise<string> {
  return page.evaluate(
    async places => {
      const hover = (place: Place) => {
        probe.pointer('pointermove', ...probe.onPage(...place))
        return probe.frame()
      }
      const colourOf = (mesh: Mesh) => (mesh.material as MeshBasicMaterial).color.getHex()
      // Objects are compared by identity, so a mesh, geometry or material that is replaced by an
      // equal one still counts as built.
      const parts = () => new Set(probe.meshes().flatMap(mesh => [mesh, mesh.geometry, mesh.material]))
      await hover(places[0])
      const colours = new Map(probe.meshes().map(mesh => [mesh, colourOf(mesh)]))
      const known = parts()
      await hover(places[1])
      // Moving from one duct to another should recolour two meshes, the one left and the one
      // reached. A mesh that was not there before has no noted colour and counts too.
      const recoloured = probe.meshes().filter(mesh => colours.get(mesh) !== colourOf(mesh))
      return `${recoloured.length} / ${[...parts()].filter(part => !known.has(part)).length}`
    },
    [first, second] as const,
  )
}

async function networkFigures(ductCount: number): Promise<Record<string, string>> {
  const figures: Record<string, string> = {
    'opening the project (2000)': (await open(tower(ductCount))).toFixed(0),
  }
  figures['select tool'] = await sweep(OVER_DUCTS)
  await page.keyboard.press('l')
  // This press gives the duct tool its first point, so the sweep measures a duct being drawn and
  // not an idle tool.
  await press([-2, 4, 0])
  figures['duct tool'] = await sweep(OVER_DUCTS)
  for (const view of ['Схема', '3D']) {
    await page.keyboard.press('m')
    await button(page, view).click()
    figures[`move tool, hovering, ${view}`] = await sweep(OVER_DUCTS)
    figures[`a hover recolours / builds (2 / 0), ${view}`] = await hoverChanges([30, 9, 3], [33, 9, 3])
    await press([31, 18, 3])
    figures[`move tool, moving a node, ${view}`] = await sweep(OVER_DUCTS)
    // The displacement field shows that the press took hold of a node. If it had missed, this wait
    // would fail the run instead of passing off a plain hover as a move. Escape then drops the
    // move, so the next view starts from the same project.
    await page.getByText('Смещение').waitFor()
    await page.keyboard.press('Escape')
  }
  await page.keyboard.press('l')
  await press([-2, 4, 0])
  // This comes last because every later frame includes the renderer's script, until the next
  // open() switches it off again.
  await page.evaluate(() => (probe.drawing = true))
  figures["duct tool, with the renderer's own script"] = await sweep(OVER_DUCTS, 9)
  return figures
}

function editAndUndo(rounds: number) {
  return page.evaluate(async rounds => {
    const key = (code: string, ctrlKey = false) => {
      document.body.dispatchEvent(new KeyboardEvent('keydown', { code, ctrlKey, bubbles: true }))
      return probe.frame()
    }
    // Each round makes two presses and takes both back, so 100 rounds are 200 edits. With 0 rounds
    // just the holdings are read, which gives the figure to compare with.
    for (let round = 0; round < rounds; round++) {
      await key(['KeyL', 'KeyP', 'KeyU'][round % 3]!)
      for (const x of [-5, 4 + round / 50]) {
        for (const type of ['pointermove', 'pointerdown', 'pointerup']) {
          probe.pointer(type, ...probe.onPage(x, 2, 0))
          await probe.frame()
        }
      }
      // Checked while the first round's edits still stand. Without a mesh near x = -5 the presses
      // did nothing, and the comparison of holdings would mean nothing.
      if (round === 0 && probe.meshes().every(({ position }) => Math.abs(position.x + 5) > 0.01))
        throw new Error('The presses must edit the project.')
      // One undo for each press brings the project back, so whatever the renderer holds beyond the
      // first figure is left over from the edits.
      await key('KeyZ', true)
      await key('KeyZ', true)
    }
    await key('Space')
    return JSON.stringify(probe.held())
  }, rounds)
}

const print = (name: string, ...values: string[]) =>
  console.log(name.padEnd(48) + values.map(value => value.padStart(14)).join(''))

try {
  const columns: Record<string, string>[] = []
  for (const count of DUCT_COUNTS) columns.push(await networkFigures(count))
  print('ms a frame, median / 90 % (aim 16), at ducts', ...DUCT_COUNTS.map(String))
  for (const name of Object.keys(columns[0]!)) print(name, ...columns.map(figures => figures[name]!))

  const lattice = roomLattice(10)
  await open(lattice)
  await page.keyboard.press('w')
  await press([2, 2, 0])
  const stroke: [Place, Place] = [
    [5, 2, 0],
    [38, 2, 0],
  ]
  print(`wall tool, ${lattice.building!.walls.length} walls`, await sweep(stroke))
  // A dimension on the page confirms that a wall was being drawn during the sweep.
  await page.locator('[data-dimension]').first().waitFor()

  await open({ ...walledOffice(), underlays: [underlay('plan')] })
  await page.setViewportSize({ width: 900, height: 500 })
  // Must follow open(), which switches drawing off. The renderer has to draw for its holdings to
  // be worth counting.
  await page.evaluate(() => (probe.drawing = true))
  await button(page, 'Уместить всё').click()
  console.log(`\nthe renderer holds at first        ${await editAndUndo(0)}`)
  console.log(`after 200 edits and their undo     ${await editAndUndo(100)}`)

  // Saving and the passing notice cause renders of their own, so both must be over before the rest
  // is measured.
  await page.getByText('Сохранено локально').waitFor()
  await page.getByText('Проект открыт').waitFor({ state: 'detached' })
  const commits = await page.evaluate(async () => {
    const before = probe.reactCommits
    await new Promise(resolve => setTimeout(resolve, 3000))
    // The count from before shows that the probe does record commits, so a 0 for the rest can be
    // believed.
    return `${probe.reactCommits - before} (${before} before)`
  })
  console.log(`React renders in 3 s of rest       ${commits}`)
} finally {
  await studio.close()
}
