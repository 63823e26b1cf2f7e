import { Disclosure, formatFixed, formatUpTo, Select, useTooltip } from '@marlox/ui'
import { type WoodSpecies, woodSpeciesLabels } from '../../texts/wood-species.ts'
import { FUEL_CONSTANTS, fuelEquivalents } from '../fuel-equivalents.ts'

const WOOD_OPTIONS = Object.entries(woodSpeciesLabels).map(([value, label]) => ({
  value: value as WoodSpecies,
  label,
}))

interface FuelEstimatesProps {
  seasonalEnergyKwh: number | undefined
  woodSpecies: WoodSpecies
  onWoodSpecies: (species: WoodSpecies) => void
}

/** The season's heat in four fuels. */
export function FuelEstimates({ seasonalEnergyKwh, woodSpecies, onWoodSpecies }: FuelEstimatesProps) {
  const fuel = fuelEquivalents(seasonalEnergyKwh, woodSpecies)
  const { trigger, tip } = useTooltip('Расход рассчитан с учётом типового КПД отопительного оборудования.')
  const tiles = [
    {
      caption: 'Природный газ',
      value: formatFixed(fuel.naturalGasM3, 1),
      unit: 'м³',
      note: '9,3 кВт·ч/м³ · КПД 90 %',
    },
    {
      caption: 'Сжиженный газ',
      value: formatFixed(fuel.lpgKg, 1),
      unit: 'кг',
      note: `${formatFixed(fuel.lpgLiters, 1)} л · КПД 90 %`,
    },
    {
      caption: 'Каменный уголь',
      value: formatFixed(fuel.coalTonnes, 3),
      unit: 'т',
      note: '7,0 кВт·ч/кг · КПД 75 %',
    },
    {
      caption: 'Дрова',
      value: formatFixed(fuel.woodStackedM3, 2),
      unit: 'склад. м³',
      note: 'Влажность 20 % · КПД 70 %',
      choice: (
        <Select label="Порода дров" value={woodSpecies} options={WOOD_OPTIONS} onChange={onWoodSpecies} />
      ),
    },
  ]
  return (
    <section className="analysis-fuel" aria-label="Оценочный расход топлива">
      <header>
        <h3>Оценочный расход за отопительный период</h3>
        <button type="button" className="analysis-badge" {...trigger}>
          Оценка
        </button>
        {tip}
      </header>
      <p>Эквивалент теплопотерь выбранного ограждения, а не всего здания.</p>
      <dl className="ui-tiles">
        {tiles.map(({ caption, value, unit, note, choice }) => (
          <div key={caption}>
            <dt>
              {caption} {choice}
            </dt>
            <dd>
              <b>{value}</b> {unit}
              <small>{note}</small>
            </dd>
          </div>
        ))}
      </dl>
      <Disclosure title="Принятые коэффициенты">
        <p>{ASSUMPTIONS}</p>
      </Disclosure>
    </section>
  )
}

const { lpg, wood } = FUEL_CONSTANTS
const woodMwh = (species: WoodSpecies) => formatUpTo(wood.kwhPerStackedM3[species] / 1000, 1)
const ASSUMPTIONS = `СУГ: ${formatUpTo(lpg.lowerHeatingValueKwhPerKg, 1)} кВт·ч/кг, плотность ${formatUpTo(lpg.densityKgPerL, 2)} кг/л. Дрова: ${woodMwh('pine')}, ${woodMwh('birch')} и ${woodMwh('oak')} МВт·ч/склад. м³ для сосны, берёзы и дуба. Газ — ориентир ГОСТ 5542-2022; складочная мера дров — ГОСТ 3243-88.`
