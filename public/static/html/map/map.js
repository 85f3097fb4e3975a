/**
 * Places on a map of AMap, all told in the page's query. Without a key, or without the internet, they stand on a
 * plain ground. Anybody can make a link to this page, and it shares its origin with the app: nothing from the
 * query may run here.
 */
const query = new URLSearchParams(location.search)
const map = document.getElementById('map')

const CAPITAL = [116.397428, 39.90923]
const ICON = new URL('../../img/signIn.png', import.meta.url).href
const ICON_SIZE = 35
/** From a place to the corner of its icon, and to the foot of its bubble. */
const ICON_OFFSET = [-13, -30]
const BUBBLE_OFFSET = [0, -30]

const ELEMENTS = new Set(
  'A B BR DIV EM H1 H2 H3 H4 H5 H6 I LI OL P SMALL SPAN STRONG TABLE TBODY TD TH THEAD TR U UL'.split(' '),
)
const STYLES = ['color', 'fontSize', 'fontWeight', 'lineHeight', 'margin', 'padding', 'textAlign', 'width']

/** Builds harmless markup anew, and takes nothing over but its texts, its elements and a few of their looks. */
function copyMarkup(source, target) {
  for (const node of source.childNodes) {
    if (node.nodeType === Node.TEXT_NODE) target.append(node.data)
    if (!ELEMENTS.has(node.nodeName)) continue
    const element = document.createElement(node.nodeName)
    for (const name of STYLES) element.style[name] = node.style[name]
    copyMarkup(node, element)
    target.append(element)
  }
  return target
}

const bubble = markup =>
  copyMarkup(
    new DOMParser().parseFromString(String(markup ?? ''), 'text/html').body,
    Object.assign(document.createElement('div'), { className: 'bubble' }),
  )

const point = ({ longitude, latitude }) => [Number(longitude), Number(latitude)]

function readQuery() {
  const { longitude, latitude, marker, showMarker, zoom } = Object.fromEntries(query)
  const isGiven = Boolean(longitude && latitude)
  const centre = isGiven ? point({ longitude, latitude }) : CAPITAL
  const markers = JSON.parse(marker || '[]')
  const places = markers.map(given => ({ at: point(given), content: bubble(given.callout?.content) }))
  if (!places.length && showMarker === 'true' && isGiven)
    places.push({ at: centre, content: bubble(`<b>当前位置</b><br>位置：${centre[1]}, ${centre[0]}`) })
  return { centre, places, zoom: Number.parseInt(zoom, 10) || 14 }
}

function loadApi(key, securityJsCode) {
  window._AMapSecurityConfig = { securityJsCode }
  return new Promise((resolve, reject) => {
    const src = `https://webapi.amap.com/maps?v=2.0&key=${encodeURIComponent(key)}`
    document.head.append(
      Object.assign(document.createElement('script'), { src, onload: resolve, onerror: reject }),
    )
  })
}

function drawMap({ centre, places, zoom }) {
  const { AMap } = window
  const view = new AMap.Map(map, { viewMode: '2D', zoom, center: centre })
  const bubbleWindow = new AMap.InfoWindow({ isCustom: true, content: '', offset: new AMap.Pixel(...BUBBLE_OFFSET) })
  const size = new AMap.Size(ICON_SIZE, ICON_SIZE)
  for (const { at, content } of places) {
    const icon = new AMap.Icon({ image: ICON, size, imageSize: size })
    const marker = new AMap.Marker({ position: at, icon, offset: new AMap.Pixel(...ICON_OFFSET) })
    marker.on('click', () => {
      bubbleWindow.setContent(content)
      bubbleWindow.open(view, at)
    })
    view.add(marker)
  }
}

/** Pixels from the left and the top of the whole earth. */
function project([longitude, latitude], zoom) {
  const size = 256 * 2 ** zoom
  const sine = Math.sin((latitude * Math.PI) / 180)
  return [(longitude / 360 + 0.5) * size, (0.5 - Math.atanh(sine) / (2 * Math.PI)) * size]
}

function drawGround({ centre, places, zoom }) {
  map.className = 'ground'
  const middle = project(centre, zoom)
  let open
  for (const { at, content } of places) {
    const place = project(at, zoom)
    const stand = (element, offset) => {
      const [left, top] = [0, 1].map(axis => `calc(50% + ${place[axis] - middle[axis] + offset[axis]}px)`)
      Object.assign(element.style, { left, top })
    }
    const marker = Object.assign(document.createElement('button'), { className: 'marker', ariaLabel: '标记' })
    marker.append(Object.assign(new Image(ICON_SIZE, ICON_SIZE), { src: ICON, alt: '' }))
    marker.onclick = () => {
      open?.remove()
      open = content
      if (content.hasChildNodes()) map.append(content)
    }
    stand(marker, ICON_OFFSET)
    stand(content, BUBBLE_OFFSET)
    map.append(marker)
  }
}

const wanted = readQuery()
const key = query.get('key')
const isLoaded =
  key &&
  (await loadApi(key, query.get('code') || 'security code').then(
    () => true,
    () => console.error('The map could not be loaded'),
  ))
if (isLoaded) drawMap(wanted)
else drawGround(wanted)
