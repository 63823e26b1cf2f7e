import { expect, onTestFinished, test } from 'vitest'
import { button, openStudioPage } from '../../testing/studio-page.ts'

test('every tool and the undo button can be reached in a laptop window that is zoomed', async () => {
  const studio = await openStudioPage('absent')
  onTestFinished(studio.close)
  await studio.page.setViewportSize({ width: 1024, height: 496 })
  const page = await studio.open()
  const rail = page.getByRole('navigation', { name: 'Инструменты' })
  const { y, height } = (await rail.boundingBox())!
  const last = (await button(rail, 'Повторить').boundingBox())!
  expect(last.y + last.height).toBeLessThanOrEqual(y + height)
  await button(rail, 'Клавиши').click()
  await page.getByRole('dialog', { name: 'Назначение клавиш' }).waitFor()
})
