import { registerAgentTools } from '@marlox/product-shell/agent-tools'
import {
  type CalculationScenario,
  type EditorStoreApi,
  isFiniteNumber,
  toM3h,
} from '@marlox/ventilation-core'

const MIN_VELOCITY_MS = 0.5
const MAX_VELOCITY_MS = 30
const FAN_CRITERIA = ['power', 'price', 'best-efficiency'] as const

/** As the agent sent it: nothing has checked it against the schema. */
interface CalculationToolInput {
  maxVelocityMs?: unknown
  fanCriterion?: unknown
}

interface CalculationToolOutput {
  converged: boolean
  totalFlowM3h: number
  requiredPressurePa: number
  fan: string | null
  errors: string[]
  warningsCount: number
}

/** Lets an agent in the browser calculate the project, until the returned function is called. */
export function registerCalculationTool(editor: EditorStoreApi): () => void {
  return registerAgentTools([
    {
      name: 'calculate_ventilation_project',
      title: 'Рассчитать вентиляционную сеть',
      description:
        'Выполняет подбор сечений и вентиляторов для всего проекта, включая скрытые сети, и возвращает итоговую рабочую точку и диагностику.',
      inputSchema: {
        type: 'object',
        properties: {
          maxVelocityMs: {
            type: 'number',
            minimum: MIN_VELOCITY_MS,
            maximum: MAX_VELOCITY_MS,
            description: 'Максимальная скорость воздуха, м/с',
          },
          fanCriterion: { type: 'string', enum: FAN_CRITERIA },
        },
        additionalProperties: false,
      },
      // The errors quote names, and those may come from anybody's file.
      annotations: { readOnlyHint: false, untrustedContentHint: true },
      execute: input => calculate(editor, scenarioChanges(input ?? {})),
    },
  ])
}

function scenarioChanges(input: CalculationToolInput) {
  const changes: Partial<CalculationScenario> = {}
  const { maxVelocityMs: velocity, fanCriterion } = input
  if (velocity !== undefined) {
    if (!isFiniteNumber(velocity) || velocity < MIN_VELOCITY_MS || velocity > MAX_VELOCITY_MS) {
      throw new Error('maxVelocityMs должен быть от 0,5 до 30 м/с')
    }
    changes.maxVelocityMs = velocity
  }
  if (fanCriterion !== undefined) {
    changes.fanCriterion = FAN_CRITERIA.find(criterion => criterion === fanCriterion)
    if (!changes.fanCriterion) throw new Error('Неизвестный критерий вентилятора')
  }
  return changes
}

function calculate(editor: EditorStoreApi, changes: Partial<CalculationScenario>): CalculationToolOutput {
  if (Object.keys(changes).length > 0) editor.getState().updateScenario(changes)
  editor.getState().calculate()
  const { converged, totalFlowM3s, requiredPressurePa, fanResults, diagnostics } =
    editor.getState().project.result!
  const { error = [], warning = [] } = Object.groupBy(diagnostics, ({ level }) => level)
  return {
    converged,
    totalFlowM3h: Math.round(toM3h(totalFlowM3s)),
    requiredPressurePa: Math.round(requiredPressurePa),
    fan: fanResults[0]?.designation ?? null,
    errors: error.map(({ message }) => message),
    warningsCount: warning.length,
  }
}
