import axe from 'axe-core'
import type { Page } from 'playwright-core'

/** Text that can't be read against its ground, and controls, dialogs and pictures without a name: a line each. */
export async function accessibilityFaults(page: Page): Promise<string[]> {
  const rules = axe
    .getRules()
    .map(({ ruleId }) => ruleId)
    .filter(id => /^(color-contrast|label)$|-(name|alt)$/.test(id) && id !== 'image-redundant-alt')
  await page.evaluate(axe.source)
  return page.evaluate(async runOnly => {
    // A colour on its way is none that the page means.
    const ending = document
      .getAnimations()
      .filter(({ effect }) => effect?.getTiming().iterations !== Infinity)
    await Promise.allSettled(ending.map(({ finished }) => finished))
    const { violations } = await (globalThis as unknown as { axe: typeof axe }).axe.run({ runOnly })
    return violations.flatMap(({ id, nodes }) =>
      nodes.map(({ html, any }) => `${id}: ${html.slice(0, 160)} ${any[0]?.message ?? ''}`),
    )
  }, rules)
}
