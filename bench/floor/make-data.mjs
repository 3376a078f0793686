// 200 pictures of 176x176 px and lists of 200 and 1,000 rows
import { mkdirSync, writeFileSync } from 'node:fs'
import { chromium } from '@playwright/test'
const b = await chromium.launch({ executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium', args: ['--headless', '--disable-gpu', '--disable-background-networking', '--disable-component-update', '--disable-sync'] })
const p = await b.newPage()
const list = await p.evaluate(() => Array.from({ length: 200 }, (_, n) => {
  const c = document.createElement('canvas'); c.width = c.height = 176
  const g = c.getContext('2d'); let s = n * 7919 + 1; const r = () => (s = s * 16807 % 2147483647) / 2147483647
  const bg = g.createLinearGradient(0, 0, 176, 176); bg.addColorStop(0, `hsl(${r() * 360} 60% 60%)`); bg.addColorStop(1, `hsl(${r() * 360} 60% 30%)`)
  g.fillStyle = bg; g.fillRect(0, 0, 176, 176)
  for (let i = 0; i < 60; i++) { g.fillStyle = `hsl(${r() * 360} 70% ${r() * 80}% / .5)`; g.beginPath(); g.arc(r() * 176, r() * 176, r() * 30, 0, 7); g.fill() }
  return c.toDataURL('image/jpeg', 0.8)
}))
await b.close()
for (const d of ['img', 'data']) mkdirSync(`vant/public/${d}`, { recursive: true })
list.forEach((u, i) => writeFileSync(`vant/public/img/${i}.jpg`, Buffer.from(u.split(',')[1], 'base64')))
for (const n of [20, 200, 1000]) writeFileSync(`vant/public/data/${n}.json`, JSON.stringify(Array.from({ length: n }, (_, id) => ({ id, name: `Restaurant number ${id}`, text: ['Noodles and grilled fish by the river', 'Family kitchen, open until late', 'Rice dishes, sweets and tea'][id % 3], price: (5 + id % 40).toFixed(2), tags: id % 2 ? ['Open'] : ['Open', 'Prayer room'] }))))
