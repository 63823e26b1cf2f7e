import { NORMATIVE_PROFILES } from './normative-profiles.ts'
import type { SettlementPlace } from './types.ts'

/** Settlements known to be stations of the climate table, by their own id. */
const OSM_TO_NORMATIVE: Record<string, string> = {
  'osm:n765684346': 'sp131-0512-katanda',
  'osm:n3030450878': 'sp131-0513-ongudaj',
  'osm:n277573669': 'sp131-0514-erofej-pavlovic',
  'osm:n278380012': 'sp131-0515-zea',
  'osm:n1773765613': 'sp131-0516-uakit',
  'osm:n191903740': 'sp131-0517-derbent',
  'osm:n679031958': 'sp131-0518-kizlar',
  'osm:n1028723825': 'sp131-0520-obluc-e',
  'osm:n2963591835': 'sp131-0521-bukukun',
  'osm:n575753339': 'sp131-0522-darasun',
  'osm:n386164994': 'sp131-0523-kajlastuj',
  'osm:n276092774': 'sp131-0525-zima',
  'osm:n302036717': 'sp131-0526-kacug',
  'osm:n1435183125': 'sp131-0527-sarma',
  'osm:n4382960062': 'sp131-0528-ust-ordynskij',
  'osm:n360831370': 'sp131-0529-kozyrevsk',
  'osm:n360831467': 'sp131-0530-ust-kamcatsk',
  'osm:n87705691': 'sp131-0532-novorossijsk',
  'osm:n34043670': 'sp131-0533-soci',
  'osm:n457275363': 'sp131-0539-omsukcan',
  'osm:n644293635': 'sp131-0540-ust-omcug',
  'osm:n1411201708': 'sp131-0541-agzu',
  'osm:n821038874': 'sp131-0542-partizansk',
  'osm:n1076537444': 'sp131-0543-cuguevka',
  'osm:n280078404': 'sp131-0546-tommot',
  'osm:n2294263051': 'sp131-0547-tana',
  'osm:n360790488': 'sp131-0548-korsakov',
  'osm:n360790120': 'sp131-0549-makarov',
  'osm:n286560902': 'sp131-0550-holmsk',
}

/** Binds a settlement to its station of the climate table, where the service has not. */
export function preferNormativeIdentity(option: SettlementPlace): SettlementPlace {
  if (option.spId) return option
  const station = NORMATIVE_PROFILES.find(profile => profile.id === OSM_TO_NORMATIVE[option.id])
  if (station?.locality !== option.locality) return option
  return { ...option, spId: station.id, available: true }
}

/** Offers each place once, where it first stood: as the settlement rather than as a bare row of the table. */
export function mergeDuplicates(options: readonly SettlementPlace[]): SettlementPlace[] {
  const settlements = new Map(options.filter(option => option.code).map(option => [option.spId, option]))
  const merged = new Map<string, SettlementPlace>()
  for (const option of options) {
    const place = option.code ? option : (settlements.get(option.spId ?? option.id) ?? option)
    if (place.code || !merged.get(place.id)?.code) merged.set(place.id, place)
  }
  return [...merged.values()]
}
