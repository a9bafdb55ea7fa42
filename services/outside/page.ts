import { Raw } from '../server/router.ts';

/** Returns a placeholder for a page outside the game. If the player has a choice there, it has controls for it. */
export const page = (words: string, controls = '<a href="/fyn5/">Back to the game</a>'): Raw =>
  new Raw(
    'text/html; charset=utf-8',
    `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Outside the game - Furrowfen</title>
<link rel="icon" href="/fyn5/img/favicon.png">
<link rel="stylesheet" href="/gc/kp/static/css/fyn.css">
<main class="plainpage">
<p>${words} This page only holds its place.</p>
<div class="controls">${controls}</div>
</main>
</html>`,
  );
