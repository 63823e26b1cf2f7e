import { detectFittings } from '../calculation/fittings.ts'
import { segmentEnds } from '../document/lookup.ts'
import type { ProjectFile } from '../document/types.ts'
import { roundTo } from '../numbers.ts'
import { calculatedDucts } from './calculated-ducts.ts'
import { type ExportedFile, safeFileName } from './exported-file.ts'

const FIRST_ELEMENT_NUMBER = 20
const GLOBAL_ID_LENGTH = 22

/** The ducts and fittings as an IFC4 coordination model, in the clear text of ISO 10303-21. */
export function exportIfc(project: ProjectFile, exportedAt = new Date()): ExportedFile {
  const fileName = `${safeFileName(project.name)}.ifc`
  const lines = [
    'ISO-10303-21;',
    'HEADER;',
    "FILE_DESCRIPTION(('ViewDefinition [CoordinationView_V2.0]'),'2;1');",
    `FILE_NAME(${quoted(fileName)},'${exportedAt.toISOString()}',('LUFTARO'),('LUFTARO'),'LUFTARO 0.1','LUFTARO 0.1','');`,
    "FILE_SCHEMA(('IFC4'));",
    'ENDSEC;',
    'DATA;',
    ...numbered(projectEntities(project.name), 1),
    ...numbered(elementEntities(project), FIRST_ELEMENT_NUMBER),
    'ENDSEC;',
    'END-ISO-10303-21;',
  ]
  return { fileName, mediaType: 'application/x-step', bytes: new TextEncoder().encode(lines.join('\n')) }
}

function numbered(entities: string[], firstNumber: number): string[] {
  return entities.map((entity, index) => `#${firstNumber + index}=${entity};`)
}

/** Entities 1 to 12. The elements refer to the owner history (#5) and the project (#12). */
function projectEntities(name: string): string[] {
  return [
    "IFCPERSON($,'LUFTARO',$,$,$,$,$,$)",
    "IFCORGANIZATION($,'LUFTARO',$,$,$)",
    'IFCPERSONANDORGANIZATION(#1,#2,$)',
    "IFCAPPLICATION(#2,'0.1.0','LUFTARO','LUFTARO')",
    'IFCOWNERHISTORY(#3,#4,$,.ADDED.,$,$,$,0)',
    'IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.)',
    'IFCSIUNIT(*,.PLANEANGLEUNIT.,$,.RADIAN.)',
    'IFCUNITASSIGNMENT((#6,#7))',
    'IFCCARTESIANPOINT((0.,0.,0.))',
    'IFCAXIS2PLACEMENT3D(#9,$,$)',
    "IFCGEOMETRICREPRESENTATIONCONTEXT($,'Model',3,1.E-05,#10,$)",
    `IFCPROJECT('0a00000000000000000000',#5,${quoted(name)},'Coordination model',$,$,$,(#11),#8)`,
  ]
}

function elementEntities(project: ProjectFile): string[] {
  const entities: string[] = []
  /** Answers the reference to the entity. */
  const add = (entity: string) => `#${FIRST_ELEMENT_NUMBER + entities.push(entity) - 1}`

  const ducts = calculatedDucts(project).map(({ segment, sectionLabel, lengthM, flowM3h }) => {
    const { x, y, z } = segmentEnds(project, segment)!.start
    const point = add(
      `IFCCARTESIANPOINT((${[x, y, z].map(value => roundTo(value, 4).toFixed(4)).join(',')}))`,
    )
    const axes = add(`IFCAXIS2PLACEMENT3D(${point},$,$)`)
    const placement = add(`IFCLOCALPLACEMENT($,${axes})`)
    const description = `L=${lengthM.toFixed(3)}m; Q=${flowM3h.toFixed(1)}m3/h`
    return add(
      `IFCFLOWSEGMENT(${globalId(segment.id)},#5,${quoted(`Воздуховод ${sectionLabel}`)},'${description}',$,${placement},$,$)`,
    )
  })
  const fittings = detectFittings(project.nodes, project.segments, project.settings.microAngleDeg).map(
    ({ id, kind }) => add(`IFCFLOWFITTING(${globalId(id)},#5,'${kind}',$,$,$,$,$)`),
  )
  const elements = [...ducts, ...fittings]
  if (elements.length > 0)
    add(`IFCRELAGGREGATES('0b00000000000000000000',#5,'Elements',$,#12,(${elements.join(',')}))`)
  return entities
}

function globalId(id: string): string {
  return quoted(id.replaceAll('-', ''), GLOBAL_ID_LENGTH)
}

/**
 * A string of the file. An apostrophe would end it, a backslash begin an escape and a control character break its
 * line; what is not ASCII some readers take for another code page.
 */
function quoted(text: string, maxLength?: number): string {
  const encoded = text
    .replace(/['\p{Cc}]/gu, '')
    .slice(0, maxLength)
    .toWellFormed()
    .replaceAll('\\', '\\\\')
    .replace(/[\u{80}-\u{ffff}]+/gu, characters => `\\X2\\${hexadecimal(characters, 4)}\\X0\\`)
    .replace(/[\u{10000}-\u{10ffff}]+/gu, characters => `\\X4\\${hexadecimal(characters, 8)}\\X0\\`)
  return `'${encoded}'`
}

function hexadecimal(characters: string, digits: number): string {
  return Array.from(characters, character =>
    character.codePointAt(0)!.toString(16).toUpperCase().padStart(digits, '0'),
  ).join('')
}
