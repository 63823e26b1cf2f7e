import { AirVent, BrickWall, CircleDot, Component, MousePointer2, Move, Ruler, Waypoints } from 'lucide-react'

export const toolIcons = {
  select: MousePointer2,
  move: Move,
  wall: BrickWall,
  line: Waypoints,
  point: CircleDot,
  source: AirVent,
  measure: Ruler,
  component: Component,
}
