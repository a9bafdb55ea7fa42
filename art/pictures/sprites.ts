/*
 * Draws animations by calling a function or a loop for each moment and collecting the results. For
 * strips, strip() places the frames in one wide picture; for the others, draw() or turning()
 * receives them separately, and rendering makes an animated GIF of several frames. Each motion
 * completes whole cycles, so the last frame leads back to the first.
 */
import { raccoon } from '../characters/heads.ts';
import { sparkle } from '../shapes/light.ts';
import { thing } from '../shapes/thing.ts';
import { circle, type Drawing, draw, group, line, oval, path } from '../svg.ts';
import { turning } from './controls.ts';

/** Animated pictures: strips with the frames side by side, and files with several frames. */

export const strip = (
  count: number,
  width: number,
  height: number,
  frame: (time: number) => string,
): Drawing =>
  draw(
    count * width,
    height,
    Array.from({ length: count }, (_, i) => group(frame(i / count), i * width, 0)).join(''),
  );

/** Draws a bat at a moment of one beat of its wings. */
function bat(time: number): string {
  // Goes from 1 over 0 to -1 and back. It scales the wing's height, so the wing is up in frame 0
  // and mirrored downwards in frame 15 of 30.
  const beat = Math.cos(time * 2 * Math.PI);
  const wing = path(
    'M0 0C12-20 30-22 40-18c-4 6-2 12 0 16-8-3-13 0-15 6-5-5-11-4-14 2C8 6 3 8 0 8z',
    '#4a3a66',
    `transform="translate(4 0) scale(.86 ${beat.toFixed(2)})"`,
  );
  // The second wing is the first one mirrored. The body covers where they meet, and 41, 23 is the
  // centre of a frame of 82 by 46.
  return group(
    `${wing}<g transform="scale(-1 1)">${wing}</g>${path('M-8-8l-1-9 6 5h6l6-5-1 9q3 12-8 16-11-4-8-16z', '#2f2344')}${circle(-3, -5, 1.6, '#ffc83a')}${circle(3, -5, 1.6, '#ffc83a')}`,
    41,
    23,
  );
}

/** Draws the mascot on a broom, who moves up and down four times. */
function witch(time: number): string {
  // Four full periods: with 68 frames, each takes 17.
  const sway = Math.sin(time * 8 * Math.PI);
  const hat = [
    path('M-58-70Q-20-96 6-180q22 30 14 62 26 20 40 48z', '#5a3f8f'),
    path('M-58-70Q-30-90-16-112q40 20 62 18l14 24z', '#8a5fc0'),
    oval(0, -70, 104, 17, '#45306f'),
  ].join('');
  const rider = [
    line('M-150 92 130 62', '#8a5a2c', 13),
    path('M96 52l84-26q12 22 8 50l-86 6z', '#f6c94f') + path('M96 52l14-4 4 34-12 0z', '#c23d2c'),
    path('M-50 36q50-26 96 0 26 44 40 74-80 10-150-6 4-40 14-68z', '#5a3f8f'),
    raccoon('happy') + hat,
  ].join('');
  // The rider is drawn about 340 wide around the origin; the scale makes that about 53, which fits
  // the frame of 60.
  return `<g transform="translate(28 ${(56 + sway * 3).toFixed(1)}) rotate(${(sway * 4).toFixed(1)}) scale(.155)">${rider}</g>`;
}

const SIZE = 200;
const whole = (name: string, size = SIZE): string =>
  thing(name, { x: size * 0.1, y: size * 0.1, size: size * 0.8 });

/**
 * The bell turns around a point near its top, 100, 24, as if it hung there. The largest angle
 * reached is 14.3 degrees, in frames 2 and 3.
 */
const ringing = Array.from({ length: 10 }, (_, i) => {
  const swing = Math.sin((i / 10) * 2 * Math.PI) * 15;
  return `<g transform="rotate(${swing.toFixed(1)} ${SIZE / 2} ${SIZE * 0.12})">${thing('bell', { x: 35, y: 22, size: 130 })}</g>`;
});

const twinkling = Array.from({ length: 8 }, (_, i) => {
  const star = (x: number, y: number, size: number, phase: number): string => {
    // The absolute sine repeats after 8 frames whatever the phase is. The first star grows from
    // 45.5 in frame 0 to 130 in frame 4, and no star shrinks below 35%.
    const shown = 0.35 + 0.65 * Math.abs(Math.sin(((i + phase) / 8) * Math.PI));
    return sparkle(x, y, size * shown);
  };
  return star(90, 110, 130, 0) + star(220, 70, 90, 3) + star(200, 210, 110, 5) + star(70, 230, 70, 2);
});

export const sprites: Record<string, Drawing> = {
  bat_sprite: strip(30, 82, 46, bat),
  witch_sprite: strip(68, 60, 99, witch),
  sparkles_300: draw(300, 300, ...twinkling),
  emo_RollOverEmote: turning(whole('dog-face'), SIZE),
  emo_JingleEmote: draw(SIZE, SIZE, ...ringing),
};
