/**
 * One video in the player of Alibaba Cloud, whose files lie beside this page. The query tells the film, its cover
 * and where to begin; the page that shows this one is told the position. Anybody can make a link to this page, and
 * it may share its origin with the app: nothing from the query may run here.
 */
const { url = '', cover = '', time = '' } = Object.fromEntries(new URLSearchParams(location.search))

const REPORT_TIME = 10_000

/** Only what the web serves. */
function webAddress(text) {
  const address = text && URL.canParse(text, location.href) ? new URL(text, location.href) : null
  return address && /^https?:$/.test(address.protocol) ? address.href : ''
}

/** One film, or one for each definition. */
function filmSource() {
  if (!url.startsWith('{')) return webAddress(url)
  const films = Object.entries(JSON.parse(url)).map(([definition, film]) => [definition, webAddress(film)])
  return JSON.stringify(Object.fromEntries(films))
}

const { Aliplayer, AliPlayerComponent } = window

const player = new Aliplayer({
  id: 'player-con',
  source: filmSource(),
  cover: webAddress(cover),
  width: '100%',
  height: '100%',
  autoplay: false,
  preload: false,
  isLive: false,
  components: [
    {
      name: 'MemoryPlayComponent',
      type: AliPlayerComponent.MemoryPlayComponent,
      args: [
        false,
        key => time || localStorage.getItem(key),
        (key, seconds) => localStorage.setItem(key, seconds),
      ],
    },
  ],
})

setInterval(() => parent.postMessage(player.getCurrentTime(), '*'), REPORT_TIME)
