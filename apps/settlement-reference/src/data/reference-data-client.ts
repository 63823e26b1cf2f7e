import {
  type ClimateProfile,
  climateValues,
  fetchSettlementApi,
  fetchSettlementSearch,
  freezingSection,
  type MapLayer,
  type NormativeProfile,
  type ReferenceManifest,
  type ReferenceSection,
  type SectionId,
  type SettlementPlace,
  type SettlementRecord,
  validClimateProfile,
} from '@marlox/climate-selector'
import { SECTION_IDS } from './section-ids.ts'

export type SectionMap = Partial<Record<SectionId, ReferenceSection>>

const RECORD_SHARDS = 1024
const GREATEST_CODE = 4_294_967_295

/** Reads what the reference shows from the settlement service. */
export class ReferenceDataClient {
  /** Root of the reference's static files, with the maps under it. */
  readonly base: string

  constructor(base = '/reference/settlements/data/') {
    this.base = base
  }

  /** What a release holds; without a revision the current one. */
  async manifest(revision?: string): Promise<ReferenceManifest> {
    if (revision === undefined) return fetchSettlementApi('manifest', isManifest, false)
    checkRevision(revision)
    return fetchSettlementApi(
      `manifest?revision=${encodeURIComponent(revision)}`,
      (answer): answer is ReferenceManifest => isManifest(answer) && answer.version === revision,
    )
  }

  /** The conditions of a settlement; nothing for a station that is bound to none. */
  async record(place: SettlementPlace, referenceVersion: string): Promise<SettlementRecord | undefined> {
    if (!place.code) return undefined
    if (!isCode(place.code) || !isVersion(referenceVersion)) throw wrongCode()
    return this.#recordOf(place.code, referenceVersion, place.id)
  }

  /** The settlement of a station that has no code, as one chosen without the service; else the place itself. */
  async boundPlace(place: SettlementPlace): Promise<SettlementPlace> {
    if (place.code) return place
    const answer = await fetchSettlementSearch('', [place.id]).catch(() => undefined)
    return answer?.options.find(({ code, spId }) => code && spId === place.id) ?? place
  }

  /** The place as a release knows it, which may have corrected its name or position. */
  async refreshedPlace(place: SettlementPlace, referenceVersion: string): Promise<SettlementPlace> {
    return refreshed(place, await this.record(place, referenceVersion).catch(() => undefined))
  }

  /** The climate of the norm for its stations, else the computed one; nothing when there is neither. */
  async climate(
    place: SettlementPlace,
    climateVersion: string,
    revision?: string,
  ): Promise<ClimateProfile | undefined> {
    if (revision !== undefined) checkRevision(revision)
    const station = place.spId || (place.id.startsWith('sp131-') ? place.id : undefined)
    if (station) {
      const { code, latitude, longitude } = place
      const profile = await this.#normative(station, revision)
      return {
        ...profile,
        sourceKind: 'sp',
        settlementCode: code,
        latitude,
        longitude,
        datasetVersion: climateVersion,
      }
    }
    const { code } = place
    if (!code || !place.available) return undefined
    if (!isVersion(climateVersion)) throw new Error('Некорректная версия климатических данных.')
    return fetchSettlementApi(
      `profile?version=${encodeURIComponent(climateVersion)}&code=${code}`,
      (answer): answer is ClimateProfile =>
        validClimateProfile(answer) &&
        answer.settlementCode === code &&
        answer.datasetVersion === climateVersion,
    )
  }

  /** Sections of a place. One that can't be had is there all the same and tells why. */
  async sections(
    place: SettlementPlace,
    ids: readonly SectionId[] = SECTION_IDS,
    revision?: string,
  ): Promise<SectionMap> {
    if (!ids.every(id => SECTION_IDS.includes(id))) throw new Error('Неизвестный раздел справочника.')
    const { version, climateVersion } = await this.manifest(revision)
    let record: SettlementRecord | undefined
    let failure = ''
    if (ids.some(id => id !== 'climate')) {
      try {
        record = await this.record(place, version)
      } catch (error) {
        failure = messageOf(error, 'Ошибка загрузки районирования.')
      }
    }
    const reason =
      failure ||
      (place.code
        ? 'Проверенные данные этого раздела для выбранного населённого пункта отсутствуют.'
        : 'Нет однозначной привязки данных к выбранному населённому пункту.')
    const sections: SectionMap = Object.fromEntries(
      ids.map(id => [id, record?.sections[id] ?? missingSection(id, reason)]),
    )
    const fromClimate = ids.filter(id => id === 'climate' || id === 'freezing')
    if (!fromClimate.length) return sections
    try {
      const profile = await this.climate(refreshed(place, record), climateVersion, version)
      if (sections.climate && profile) sections.climate = climateSection(profile)
      if (sections.freezing) sections.freezing = freezingSection(profile, record?.terrain)
    } catch (error) {
      const reason = messageOf(error, 'Ошибка загрузки климата.')
      for (const id of fromClimate) sections[id] = missingSection(id, reason, ['climate'])
    }
    return sections
  }

  /** Sections of the settlement with a code, with the releases from which they come. */
  async getSections(code: number, ids: readonly SectionId[], revision?: string) {
    if (!isCode(code)) throw wrongCode()
    const { version, climateVersion } = await this.manifest(revision)
    const { settlement } = await this.#recordOf(code, version)
    const sections = await this.sections(settlement, ids, version)
    return { referenceVersion: version, climateVersion, settlement, sections }
  }

  async layers(revision?: string): Promise<MapLayer[]> {
    return (await this.manifest(revision)).layers
  }

  #normative(id: string, revision: string | undefined): Promise<NormativeProfile> {
    const suffix = revision === undefined ? '' : `&revision=${encodeURIComponent(revision)}`
    return fetchSettlementApi(
      `normative?id=${encodeURIComponent(id)}${suffix}`,
      (answer): answer is NormativeProfile => (answer as NormativeProfile | null)?.id === id,
      revision !== undefined,
    )
  }

  /** Places keep their code and id while a new release may correct everything else about them. */
  async #recordOf(code: number, version: string, id?: string): Promise<SettlementRecord> {
    const record = await fetchSettlementApi(
      `record?version=${encodeURIComponent(version)}&code=${code}`,
      (answer): answer is SettlementRecord => {
        const { settlement, sections, ...record } = (answer ?? {}) as Partial<SettlementRecord>
        const isPlace = id === undefined || id === settlement?.id || id === settlement?.spId
        return record.code === code && Boolean(sections) && isPlace
      },
    )
    if (record.settlement?.code !== code) {
      throw new Error('Населённый пункт отсутствует в выбранной редакции.')
    }
    return record
  }
}

function refreshed(place: SettlementPlace, record: SettlementRecord | undefined): SettlementPlace {
  if (!record) return place
  const { settlement } = record
  const spId = settlement.spId ?? place.spId
  return spId ? { ...settlement, spId, available: true } : settlement
}

function climateSection(profile: ClimateProfile): ReferenceSection {
  return {
    id: 'climate',
    status: 'available',
    sources: [profile.sourceKind === 'sp' ? 'climate-sp' : 'climate'],
    climate: profile,
    notes: [profile.source, ...(profile.qualityFlags ?? [])],
    values: climateValues(profile),
  }
}

function missingSection(id: SectionId, note: string, sources: string[] = []): ReferenceSection {
  return { id, status: 'missing', values: [], sources, notes: [note] }
}

function isManifest(answer: unknown): answer is ReferenceManifest {
  const manifest = answer as ReferenceManifest | null
  return (
    isVersion(manifest?.version) &&
    isVersion(manifest.climateVersion) &&
    manifest.shardSize === RECORD_SHARDS &&
    Array.isArray(manifest.sources) &&
    Array.isArray(manifest.layers)
  )
}

function isVersion(value: unknown): value is string {
  return typeof value === 'string' && /^[A-Za-z0-9_-]{1,80}$/.test(value)
}

function checkRevision(revision: string): void {
  if (!isVersion(revision)) throw new Error('Некорректная редакция справочника.')
}

function isCode(code: number): boolean {
  return Number.isInteger(code) && code >= 1 && code <= GREATEST_CODE
}

function wrongCode(): Error {
  return new Error('Некорректный код населённого пункта.')
}

function messageOf(error: unknown, fallback: string): string {
  return (error instanceof Error && error.message) || fallback
}
