/** What stands on a map. Positions are in GCJ-02. */
type Degrees = number | string

export interface MapPosition {
  latitude: Degrees
  longitude: Degrees
}

export interface MapCallout {
  /** May hold markup. */
  content: string
  /** Otherwise it opens with a tap on its marker. */
  display?: 'ALWAYS' | 'BYCLICK'
  bgColor?: string
}

export interface MapMarker extends MapPosition {
  id?: number | string
  title?: string
  iconPath?: string
  /** In units of which 750 are the width of the screen. */
  width?: number
  height?: number
  callout?: MapCallout
}

export interface MapPolygon {
  points: MapPosition[]
  strokeWidth?: number
  strokeColor?: string
  fillColor?: string
}

export interface MapTap {
  detail: { latitude: number; longitude: number }
}

export interface MarkerTap {
  detail: { markerId: MapMarker['id'] }
}

/** The user has taken hold of the map, or let go of it. */
export interface RegionChange {
  type: 'begin' | 'end'
  detail: { centerLocation: { latitude: number; longitude: number }; scale: number }
}
