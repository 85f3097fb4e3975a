/** What the phone lays over the whole app: the image viewer and the banner of a notification. */
import { shallowReactive } from 'vue'

/** A file that had to be fetched first. Its address is good until it is released. */
export interface HeldFile {
  address: Promise<string>
  release(): void
}

export interface ViewerOptions {
  /** The image to begin with. */
  index?: number
  /** Shows "2 / 5". */
  counter?: boolean
  /** Fetches an image that its address alone does not give; asked for when the image is near. */
  fetch?: (image: string) => HeldFile
}

export interface Viewer extends ViewerOptions {
  images: string[]
}

export interface Banner {
  title: string
  content: string
  open(): void
}

export const overlays = shallowReactive({
  viewer: null as Viewer | null,
  banner: null as Banner | null,
})
