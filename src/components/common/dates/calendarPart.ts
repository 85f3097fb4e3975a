import { h, type AsyncComponentLoader, type Component } from 'vue'
import { partAtHand } from '@/shell/lazyPart'
import './sheetCalendar.css'

/** A calendar for a sheet: what stands above it keeps its place when it comes. */
export const calendarPart = <Part extends Component>(load: AsyncComponentLoader<Part>): Part =>
  partAtHand(load, () => h('div', { class: 'sheet-calendar' }))
