#!/usr/bin/env node
// Side-by-side load, scroll and page-opening times of static web builds in a throttled mobile Chromium. Every round
// opens every app once, each in a new browser with an empty profile, so that a noisy moment of the machine meets all
// apps alike; ratios are taken inside a round, against the first app. Round 0 is thrown away.
//
// node measure.mjs [options for all apps] --app NAME=FOLDER [options] --app NAME=FOLDER [options] ...
//
// per app (before the first --app: for all) --url /path?query#hash      page to open (default /) --wait SEL
// CSS selector, or text=PART OF ONE TEXT NODE, that must be visible; repeat it: all must be --shell SEL
// timed beside it: the frame that comes first, such as the tab bar --local k=v --session k=v   localStorage /
// sessionStorage seeds --stored k=JSON             the app's own storage (IndexedDB "tesmira") --before JS
// run on the app's own address before it is opened, at full speed --proxy /api=http://127.0.0.1:3000   requests under
// /api go to that loopback server --scroll SEL [--speed 4000] after load and the taps, scroll that element (or "page")
// for 4 s at so many px a second --tap SEL --then SEL        after load, click the first and time until the second, not
// visible before, is --deep 9                    click so often before, each screen over the last; {n} in --then is the
// number of the click --taps 7 --back SEL         then so often, going back in between: the median of the later half
// whole run --runs 7  --cpu 4  --enc br|gzip|none  --dpr 2  --timeout 60 (s)  --json FILE  --shots FOLDER --resolve
// 'MAP host 127.0.0.1:port'    send a foreign host name to a local server (all others fail at once) Chromium: $CHROMIUM
// or /usr/bin/chromium.
import http from 'node:http'
import os from 'node:os'
import path from 'node:path'
import zlib from 'node:zlib'
import { promisify } from 'node:util'
import { mkdir, readFile, stat, writeFile } from 'node:fs/promises'
import { chromium } from '@playwright/test'

const LISTS = ['wait', 'local', 'session', 'stored', 'proxy', 'resolve']
const run = { runs: 7, cpu: 4, enc: 'br', dpr: 2, timeout: 60, resolve: [] }
const common = { url: '/', speed: 4000, taps: 1, deep: 0, wait: [], local: [], session: [], stored: [], proxy: [] }
const apps = []
for (let a = process.argv.slice(2); a.length; a = a.slice(2)) {
  const key = a[0].replace(/^--/, ''),
    value = a[1]
  if (value === undefined) throw new Error(`${a[0]} needs a value`)
  if (key === 'app') {
    const [name, dir] = value.split(/=(.*)/s)
    apps.push({
      ...common,
      wait: [...common.wait],
      local: [...common.local],
      session: [...common.session],
      stored: [...common.stored],
      proxy: [...common.proxy],
      name,
      dir,
    })
    continue
  }
  const to = key in run || ['json', 'shots'].includes(key) ? run : (apps.at(-1) ?? common)
  if (LISTS.includes(key)) to[key].push(value)
  else to[key] = typeof to[key] === 'number' ? Number(value) : value
}
if (!apps.length) throw new Error('no --app NAME=FOLDER')

// ---------- static server: compresses once, then answers from memory ----------
const TYPES = {
  html: 'text/html',
  js: 'text/javascript',
  mjs: 'text/javascript',
  css: 'text/css',
  json: 'application/json',
  svg: 'image/svg+xml',
  webmanifest: 'application/manifest+json',
  txt: 'text/plain',
  wasm: 'application/wasm',
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  webp: 'image/webp',
  ico: 'image/x-icon',
  woff: 'font/woff',
  woff2: 'font/woff2',
}
const packers = { br: promisify(zlib.brotliCompress), gzip: b => promisify(zlib.gzip)(b, { level: 9 }) }
async function serve(app) {
  const memory = new Map()
  const load = async url => {
    const name = decodeURIComponent(url)
    const isFile = f =>
      stat(f).then(
        s => s.isFile(),
        () => false,
      )
    let file = path.join(app.dir, path.normalize(name))
    if (!(await isFile(file))) file = path.join(file, 'index.html')
    if (!(await isFile(file))) {
      if (/\.\w+$/.test(name)) return null
      file = path.join(app.dir, 'index.html')
    }
    const type = TYPES[path.extname(file).slice(1)] ?? 'application/octet-stream'
    const raw = await readFile(file)
    const pack = /text|json|svg|wasm/.test(type) && raw.length > 256 && packers[run.enc]
    return {
      body: pack ? await pack(raw) : raw,
      head: { 'content-type': type, ...(pack && { 'content-encoding': run.enc }) },
    }
  }
  const server = http.createServer(async (req, res) => {
    server.busy++
    res.on('close', () => server.busy--)
    const url = new URL(req.url, 'http://x').pathname
    if (url === '/__warm')
      return res
        .writeHead(200, { 'content-type': 'text/html' })
        .end('<!doctype html><meta name=viewport content="width=device-width"><p>warm <b>up</b></p>')
    const proxy = app.proxy.map(p => p.split(/=(.*)/s)).find(([prefix]) => url.startsWith(prefix))
    if (proxy) {
      const up = http.request(new URL(req.url, proxy[1]), { method: req.method, headers: req.headers }, r => {
        res.writeHead(r.statusCode, r.headers)
        r.pipe(res)
      })
      up.on('error', () => res.writeHead(502).end())
      return req.pipe(up)
    }
    if (!memory.has(url)) memory.set(url, load(url))
    const hit = await memory.get(url)
    hit
      ? res.writeHead(200, { ...hit.head, 'content-length': hit.body.length }).end(hit.body)
      : res.writeHead(404).end()
  })
  server.busy = 0
  await new Promise(done => server.listen(0, '127.0.0.1', done))
  return server
}

// ---------- runs inside the page, before its own scripts ----------
function probe() {
  if (window !== top || location.pathname === '/__warm') return
  performance.setResourceTimingBufferSize(20000)
  const m = (window.__m = { long: [], lcp: null })
  const watch = (type, use) =>
    new PerformanceObserver(l => l.getEntries().forEach(use)).observe({ type, buffered: true })
  watch('longtask', e => m.long.push([e.startTime, e.duration]))
  watch('largest-contentful-paint', e => {
    m.lcp = e.startTime
  })
  const find = s =>
    s.startsWith('text=')
      ? (x => Array.from({ length: x.snapshotLength }, (_, i) => x.snapshotItem(i)))(
          document.evaluate(
            `//body//*[not(self::script or self::style)][text()[contains(., ${JSON.stringify(s.slice(5))})]]`,
            document,
            null,
            7,
          ),
        )
      : [...document.querySelectorAll(s)]
  const shown = el => {
    if (!el.checkVisibility({ opacityProperty: true, visibilityProperty: true })) return false
    const r = el.getBoundingClientRect()
    return r.width > 0 && r.height > 0 && r.bottom > 0 && r.top < innerHeight && r.right > 0 && r.left < innerWidth
  }
  // looked at once a frame, and timed after the frame that shows them was handed over
  m.until = sels =>
    new Promise(done => {
      const look = () =>
        document.body && sels.every(s => find(s).some(shown))
          ? setTimeout(() => done(performance.now()))
          : requestAnimationFrame(look)
      look()
    })
  m.blocked = (from = 0) => m.long.reduce((sum, [t, d]) => sum + (t + d > from ? d - 50 : 0), 0)
  m.quiet = () =>
    performance.now() -
    Math.max(0, ...m.long.map(([t, d]) => t + d), ...performance.getEntriesByType('resource').map(e => e.responseEnd))
  m.load = () => {
    const fcp = performance.getEntriesByName('first-contentful-paint')[0]?.startTime ?? null
    const files = new Map(performance.getEntriesByType('resource').map(e => [e.name, e]))
    const sum = (ext, t) =>
      [...files.values()].reduce(
        (n, e) => n + (ext.test(new URL(e.name).pathname) && e.responseEnd <= t ? e.encodedBodySize : 0),
        0,
      ) / 1024
    return {
      'JS before FCP, KiB': sum(/\.m?js$/, fcp),
      'CSS before FCP, KiB': sum(/\.css$/, fcp),
      'JS until idle, KiB': sum(/\.m?js$/, 1e9),
      'CSS until idle, KiB': sum(/\.css$/, 1e9),
      'FCP, ms': fcp,
      'LCP, ms': m.lcp,
      'blocking time, ms': m.blocked(),
    }
  }
  m.scroll = (sel, speed) =>
    new Promise(done => {
      const el = sel === 'page' ? document.scrollingElement : document.querySelector(sel),
        stamps = []
      const step = t => {
        stamps.push(t)
        if (t - stamps[0] < 4000) {
          el.scrollTop = ((t - stamps[0]) / 1000) * speed
          return requestAnimationFrame(step)
        }
        const gaps = stamps
          .slice(1)
          .map((s, i) => s - stamps[i])
          .sort((a, b) => a - b)
        const due = Math.round((t - stamps[0]) / (1000 / 60))
        done({
          'scroll: frames missed, %': (100 * Math.max(0, due - gaps.length)) / due,
          'scroll: worst frame, ms': gaps.at(-1),
          'scroll: blocking time, ms': m.blocked(stamps[0]),
          frames: gaps.length,
        })
      }
      requestAnimationFrame(step)
    })
  m.tap = (sel, then) => {
    const t = performance.now()
    const seen = m.until([then])
    ;(find(sel).find(shown) ?? find(sel)[0]).click()
    return seen.then(x => x - t)
  }
}

const stats = list => {
  const s = list.filter(Number.isFinite).sort((a, b) => a - b),
    h = s.length >> 1
  return s.length ? { median: s.length % 2 ? s[h] : (s[h - 1] + s[h]) / 2, min: s[0], max: s.at(-1) } : null
}

// ---------- one app, one new browser ----------
async function measure(app, server, shot) {
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
    args: [
      '--headless',
      '--disable-gpu',
      '--disable-quic',
      '--no-first-run',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      `--host-resolver-rules=${[...run.resolve, 'MAP * ~NOTFOUND', 'EXCLUDE 127.0.0.1'].join(', ')}`,
    ],
  })
  let page
  try {
    const context = await browser.newContext({
      viewport: { width: 375, height: 812 },
      deviceScaleFactor: run.dpr,
      isMobile: true,
      hasTouch: true,
      serviceWorkers: 'block',
      ignoreHTTPSErrors: true,
      locale: 'en-US',
      userAgent: `Mozilla/5.0 (Linux; Android 14; Phone) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/${browser.version()} Mobile Safari/537.36`,
    })
    await context.addInitScript(probe)
    page = await context.newPage()
    const cdp = await context.newCDPSession(page)
    const js = async code => {
      const { result, exceptionDetails: bad } = await cdp.send('Runtime.evaluate', {
        expression: code,
        awaitPromise: true,
        returnByValue: true,
      })
      if (bad) throw new Error(bad.exception?.description ?? bad.text)
      return result.value
    }
    const timed = promise =>
      Promise.race([
        promise,
        new Promise((_, no) =>
          setTimeout(no, run.timeout * 1000, new Error(`${app.name}: not visible within ${run.timeout} s`)).unref(),
        ),
      ])
    const busy = async () =>
      (await cdp.send('Performance.getMetrics')).metrics.find(x => x.name === 'TaskDuration').value * 1000
    const idle = async () => {
      for (let i = 0; i < 80 && (server.busy || (await js('__m.quiet()')) < 1500); i++)
        await new Promise(r => setTimeout(r, 250))
    }
    const home = `http://127.0.0.1:${server.address().port}`
    await page.goto(`${home}/__warm`) // the renderer, its fonts and the connection exist before the clock starts
    if (app.before) {
      await js(app.before)
      await cdp.send('HeapProfiler.collectGarbage')
    }
    await cdp.send('Emulation.setCPUThrottlingRate', { rate: run.cpu })
    const seeds = Object.fromEntries(['local', 'session'].map(k => [k, app[k].map(s => s.split(/=(.*)/s).slice(0, 2))]))
    const out = {
      'machine yardstick, ms':
        await js(`(() => { for (const [k, list] of Object.entries(${JSON.stringify(seeds)})) for (const [a, b] of list) window[k + 'Storage'].setItem(a, b)
      const t = performance.now(); let x = 1; for (let i = 0; i < 3e6; i++) x = (x * 16807) % 2147483647; return performance.now() - t + x * 0 })()`),
    }
    if (app.stored.length)
      await js(`new Promise((done, fail) => { const open = indexedDB.open('tesmira', 1)
      open.onupgradeneeded = () => open.result.createObjectStore('storage')
      open.onerror = fail
      open.onsuccess = () => { const all = open.result.transaction('storage', 'readwrite')
        for (const [k, v] of ${JSON.stringify(app.stored.map(s => s.split(/=(.*)/s).slice(0, 2)))}) all.objectStore('storage').put(JSON.parse(v), k)
        all.oncomplete = () => done(open.result.close()) } })`)
    await page.goto(home + app.url, { waitUntil: 'commit' })
    const until = list => (list.length ? timed(js(`__m.until(${JSON.stringify(list)})`)) : null)
    const [shell, seen] = await Promise.all([until(app.shell ? [app.shell] : []), until(app.wait)])
    await idle()
    Object.assign(out, await js('__m.load()'), { 'shell visible, ms': shell, 'wanted content visible, ms': seen })
    await cdp.send('HeapProfiler.collectGarbage')
    const heap = await cdp.send('Runtime.getHeapUsage')
    out['JS heap after load, MiB'] = heap.usedSize / 2 ** 20
    out['DOM heap after load, MiB'] = (heap.embedderHeapUsedSize ?? 0) / 2 ** 20
    out['DOM elements'] = await js('document.getElementsByTagName("*").length')
    if (shot) await page.screenshot({ path: `${shot}.png` })
    await cdp.send('Performance.enable')
    const tap = n => timed(js(`__m.tap(${JSON.stringify(app.tap)}, ${JSON.stringify(app.then.replaceAll('{n}', n))})`))
    const runs = {
      tap: async () => {
        for (let n = 1; n <= app.deep; n++) {
          await tap(n)
          await idle()
        }
        const times = [await tap(app.deep + 1)]
        while (times.length < app.taps) {
          await idle()
          await js(`document.querySelector(${JSON.stringify(app.back)}).click()`)
          await idle()
          times.push(await tap(app.deep + 1))
        }
        return { 'tap to next page visible, ms': stats(times.slice(times.length >> 1)).median }
      },
      scroll: async () => {
        const before = await busy()
        const { frames, ...rest } = await timed(js(`__m.scroll(${JSON.stringify(app.scroll)}, ${app.speed})`))
        return { ...rest, 'scroll: main thread per frame, ms': ((await busy()) - before) / frames }
      },
    }
    for (const key of Object.keys(runs)) {
      if (!app[key]) continue
      Object.assign(out, await runs[key]())
      await idle()
      if (shot) await page.screenshot({ path: `${shot}-${key}.png` })
    }
    return out
  } catch (error) {
    if (run.shots) await page?.screenshot({ path: path.join(run.shots, `${app.name}-failed.png`) })
    throw error
  } finally {
    await browser.close()
  }
}

// ---------- rounds and report ----------
const servers = await Promise.all(apps.map(serve))
const rounds = []
if (run.shots) await mkdir(run.shots, { recursive: true })
for (let r = 0; r <= run.runs; r++) {
  const round = []
  for (const [i, app] of apps.entries())
    round.push(await measure(app, servers[i], r === run.runs && run.shots && path.join(run.shots, app.name)))
  if (r) rounds.push(round)
  console.error(`round ${r}/${run.runs}  load ${os.loadavg()[0].toFixed(1)}`)
}
servers.forEach(s => {
  s.close()
  s.closeAllConnections()
})
const show = n => (n >= 100 ? n.toFixed(0) : n >= 10 ? n.toFixed(1) : n.toFixed(2))
const cell = s => (s ? `${show(s.median)} (${show(s.min)}–${show(s.max)})` : '–')
const metrics = [...new Set(rounds.flat().flatMap(Object.keys))]
const result = apps.map((app, i) => ({
  name: app.name,
  url: app.url,
  wait: app.wait,
  metrics: Object.fromEntries(
    metrics.map(k => [
      k,
      {
        ...stats(rounds.map(r => r[i][k])),
        ratio: stats(rounds.map(r => r[i][k] / r[0][k])),
        all: rounds.map(r => r[i][k]),
      },
    ]),
  ),
}))
console.log(
  `| median (min–max) of ${run.runs} | ${apps.map(a => a.name).join(' | ')} |\n|---|${apps.map(() => '---:|').join('')}`,
)
for (const k of metrics)
  console.log(
    `| ${k} | ${result.map(a => cell(a.metrics[k].median === undefined ? null : a.metrics[k])).join(' | ')} |`,
  )
if (apps.length > 1)
  for (const k of metrics.filter(k => !/yardstick/.test(k)))
    console.log(`| ratio to ${apps[0].name}: ${k} | ${result.map(a => cell(a.metrics[k].ratio)).join(' | ')} |`)
if (run.json)
  await writeFile(
    run.json,
    JSON.stringify(
      { when: new Date().toISOString(), ...run, cpus: os.cpus().length, cpuModel: os.cpus()[0].model, apps: result },
      null,
      1,
    ),
  )
