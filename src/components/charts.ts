import { BarChart, LineChart, RadarChart } from 'echarts/charts'
import { GridComponent, RadarComponent } from 'echarts/components'
import { init, use } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'

// Only what the app draws: a chart weighs a third of the whole package.
use([BarChart, LineChart, RadarChart, GridComponent, RadarComponent, SVGRenderer])

export const start = (place: HTMLElement) => init(place, undefined, { renderer: 'svg' })
