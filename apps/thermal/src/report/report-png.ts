import type { EnvelopeInput, EnvelopeResult } from '@marlox/thermal-core'
import type { WoodSpecies } from '../texts/wood-species.ts'
import { reportSheets } from './report-sheets.ts'

/** A4 at about 200 pixels an inch. */
const WIDTH = 1654
const HEIGHT = 2339

/** An image of the first sheet. */
export async function renderReportPng(
  input: EnvelopeInput,
  result: EnvelopeResult,
  woodSpecies?: WoodSpecies,
): Promise<Blob> {
  const [sheet] = reportSheets(input, result, woodSpecies).pages
  const address = URL.createObjectURL(new Blob([sheet!], { type: 'image/svg+xml;charset=utf-8' }))
  try {
    const image = await loadImage(address)
    const canvas = document.createElement('canvas')
    canvas.width = WIDTH
    canvas.height = HEIGHT
    const context = canvas.getContext('2d')
    if (!context) throw new Error('Браузер не поддерживает формирование PNG.')
    context.fillStyle = '#ffffff'
    context.fillRect(0, 0, WIDTH, HEIGHT)
    context.drawImage(image, 0, 0, WIDTH, HEIGHT)
    return await encodePng(canvas)
  } finally {
    URL.revokeObjectURL(address)
  }
}

function loadImage(address: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image()
    image.decoding = 'sync'
    image.onload = () => resolve(image)
    image.onerror = () => reject(new Error('Не удалось подготовить изображение отчёта.'))
    image.src = address
  })
}

function encodePng(canvas: HTMLCanvasElement): Promise<Blob> {
  return new Promise((resolve, reject) => {
    canvas.toBlob(
      blob => (blob ? resolve(blob) : reject(new Error('Не удалось сформировать PNG.'))),
      'image/png',
    )
  })
}
