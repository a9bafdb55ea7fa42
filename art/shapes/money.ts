import { circle, faded, group, line, oval, path, rect } from '../svg.ts';
import { barnShape } from './places.ts';

/** What players pay with; each fills a square of 100. */

function note(): string {
  return [
    rect(0, 5, 84, 46, '#1f5c2b', 8),
    faded((fill) => rect(0, 0, 84, 46, fill, 8), '#7fd45e', '#46a83f'),
    rect(5, 5, 74, 36, 'none', 5, 'stroke="#d8f5b8" stroke-width="2.5"'),
    circle(42, 23, 15.5, '#f4fbe2'),
    group(barnShape, 30, 11, 0.24),
    circle(13, 23, 4, '#d8f5b8') + circle(71, 23, 4, '#d8f5b8'),
  ].join('');
}

const coin = (inside: string, [light, face, dark, edge]: [string, string, string, string]): string =>
  [
    circle(50, 54, 43, edge),
    faded((fill) => circle(50, 49, 43, fill), light, face),
    circle(50, 49, 34, dark),
    faded((fill) => circle(50, 50.5, 33, fill), face, light),
    inside,
    path('M22 36q8-16 24-19', 'none', 'stroke="#fff" stroke-width="5" stroke-linecap="round" opacity=".75"'),
  ].join('');

const GOLD: [string, string, string, string] = ['#ffe27a', '#fdbb2b', '#d98a05', '#a85f05'];
const SILVER: [string, string, string, string] = ['#f4f7f9', '#c3cdd4', '#8d9aa3', '#65727b'];

const wheat = (fill: string): string =>
  [
    line('M50 74V38', fill, 6),
    ...[0, 1, 2].flatMap((i) => [
      oval(41, 40 + i * 10, 6, 9, fill, `transform="rotate(-32 41 ${40 + i * 10})"`),
      oval(59, 40 + i * 10, 6, 9, fill, `transform="rotate(32 59 ${40 + i * 10})"`),
    ]),
    oval(50, 31, 5.5, 9, fill),
  ].join('');

const gem = [
  path('M26 16h48l22 26-46 48L4 42z', '#3a1d78'),
  path('M28 14h44l22 24-44 46L6 38z', '#9a5cf0'),
  path('M28 14h22l-16 24H6z', '#c9a2ff'),
  path('M72 14H50l16 24h28z', '#b684fb'),
  path('M50 14 66 38H34z', '#e6d3ff'),
  path('M6 38h28l16 46z', '#8344e0'),
  path('M94 38H66L50 84z', '#6a2fc4'),
].join('');

export const money: Record<string, string> = {
  barnbuck: group(note(), 13, 24, 0.94, -14) + group(note(), 4, 42, 0.98, -4),
  cropcoin: coin(wheat('#a85f05'), GOLD),
  silver: coin(wheat('#65727b'), SILVER),
  credit: gem,
};
