// Draws what the simulated cameras show: three views of a tank, a few pictures of each, and a clip. Run it again after a change:
//     node tools/camera-pictures.mjs
import { writeFileSync } from 'node:fs';
import { chromium } from 'playwright-core';
import { chromiumPath } from './chromium.mjs';

const FOLDER = 'simulator/cameras';
const VIEWS = 3;
const PICTURES = 4;
const CLIP = { seconds: 10, perSecond: 12, bitsPerSecond: 120_000 };

const browser = await chromium.launch({ executablePath: chromiumPath() });
const page = await browser.newPage();
await page.setContent('<canvas width="480" height="270"></canvas>');
await page.evaluate(() => {
  const canvas = document.querySelector('canvas');
  const to = canvas.getContext('2d');
  const { width, height } = canvas;
  const fill = (color, draw) => {
    to.fillStyle = color;
    to.beginPath();
    draw();
    to.fill();
  };

  /** The tank is three times as wide as a view of it. `time` runs from 0 to 1, and the fish come back to where they were. */
  globalThis.draw = (view, time, sign) => {
    const water = to.createLinearGradient(0, 0, 0, height);
    for (const [at, color] of Object.entries({ 0: '#8fdcee', 0.35: '#2a9dbf', 1: '#0b4763' }))
      water.addColorStop(at, color);
    fill(water, () => to.rect(0, 0, width, height));
    fill('#d9c79a', () => to.ellipse(width / 2, height + 40, width * 0.8, 90, 0, 0, 7));
    to.save();
    to.translate(-view * width * 0.7, 0);
    for (let plant = 0; plant < 16; plant++) {
      const [x, tall] = [30 + plant * 75, 60 + ((plant * 47) % 70)];
      const sway = 10 * Math.sin(2 * Math.PI * time + plant);
      fill(plant % 3 ? '#2f8f4e' : '#c2527a', () => {
        to.moveTo(x - 9, height - 30);
        to.quadraticCurveTo(x - 6, height - tall, x + sway, height - 30 - tall);
        to.quadraticCurveTo(x + 12, height - tall, x + 9, height - 30);
      });
    }
    for (let fish = 0; fish < 9; fish++) {
      const x = 60 + fish * 130 + 40 * Math.sin(2 * Math.PI * time + fish * 2);
      const y = 50 + ((fish * 61) % 120) + 8 * Math.cos(2 * Math.PI * time + fish);
      const ahead = Math.cos(2 * Math.PI * time + fish * 2) < 0 ? -1 : 1;
      fill(['#ff8a3d', '#ffd84a', '#f4f6ff'][fish % 3], () => {
        to.ellipse(x, y, 22, 11, 0, 0, 7);
        to.moveTo(x - 16 * ahead, y);
        to.lineTo(x - 34 * ahead, y - 11);
        to.lineTo(x - 34 * ahead, y + 11);
      });
      fill('#0b2a38', () => to.arc(x + 13 * ahead, y - 2, 2.5, 0, 7));
    }
    to.restore();
    to.fillStyle = '#fff';
    to.font = 'bold 22px sans-serif';
    to.fillText(sign, 12, 28);
  };

  globalThis.record = async ({ seconds, perSecond, bitsPerSecond }) => {
    const recorder = new MediaRecorder(canvas.captureStream(perSecond), {
      mimeType: 'video/webm;codecs=vp8',
      videoBitsPerSecond: bitsPerSecond,
    });
    const parts = [];
    recorder.ondataavailable = ({ data }) => parts.push(data);
    const ended = new Promise((resolve) => (recorder.onstop = resolve));
    recorder.start();
    for (let i = 0; i < seconds * perSecond; i++) {
      draw(1, i / (seconds * perSecond), `${Math.floor(i / perSecond) + 1} s`);
      await new Promise((resolve) => setTimeout(resolve, 1000 / perSecond));
    }
    recorder.stop();
    await ended;
    return [...new Uint8Array(await new Blob(parts).arrayBuffer())];
  };
});

for (let view = 0; view < VIEWS; view++)
  for (let i = 0; i < PICTURES; i++) {
    const number = view * PICTURES + i + 1;
    const url = await page.evaluate(
      ([view, time, sign]) => {
        draw(view, time, sign);
        return document.querySelector('canvas').toDataURL('image/jpeg', 0.6);
      },
      [view, i / PICTURES, `${number}`],
    );
    writeFileSync(`${FOLDER}/${number}.jpg`, withThumbnail(Buffer.from(url.split(',')[1], 'base64')));
  }
writeFileSync(`${FOLDER}/clip.webm`, Buffer.from(await page.evaluate((clip) => record(clip), CLIP)));
await browser.close();

/** A comment that holds the mark with which a picture begins, as the thumbnail in a real camera's picture does. */
function withThumbnail(picture) {
  const comment = Buffer.from([0xff, 0xfe, 0, 6, 0xff, 0xd8, 0xff, 0xd9]);
  return Buffer.concat([picture.subarray(0, 2), comment, picture.subarray(2)]);
}
