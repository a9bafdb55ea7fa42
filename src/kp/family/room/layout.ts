interface Size {
  width: number;
  height: number;
}

const SEATS = 4;

/** Returns the position of each seat: all side by side, one above the other, or two by two, with equal gaps. */
export function layOut(room: Size, seat: Size, count = SEATS): { x: number; y: number }[] {
  const wide = SEATS * seat.width <= room.width || 2 * seat.height > room.height;
  const high = SEATS * seat.height <= room.height || 2 * seat.width > room.width;
  const columns = wide ? SEATS : high ? 1 : 2;
  const gap = (space: number, size: number, line: number): number =>
    Math.max(Math.floor((space - line * size) / (line + 1)), 0);
  const across = gap(room.width, seat.width, columns);
  const down = gap(room.height, seat.height, SEATS / columns);
  return Array.from({ length: count }, (_, i) => ({
    x: across + (i % columns) * (across + seat.width),
    y: down + Math.floor(i / columns) * (down + seat.height),
  }));
}
