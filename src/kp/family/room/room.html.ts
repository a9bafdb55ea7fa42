/*
 * Builds the markup that the chat and the seats insert when their element has no children; both
 * look up their parts by these ids and classes.
 */
import { string } from '../../../core/strings.ts';
import { type Html, html } from '../../../platform/markup.ts';
import '../lobby/texts.ts';

/** Default markup of a room, for games without their own. */

export const lounge = (): Html => html`
  <div id="kp_chatScroll" class="flex1"><div id="kp_chatMsgs" role="log"></div></div>
  <div class="writing">
    <div id="kp_chatText" class="flex1"></div>
    <button type="button" id="kp_chatPost">${string('buttonPost')}</button>
  </div>`;

/**
 * The ids run from `kp_p0` to `kp_p3`. The chat copies the id of a player's seat to their lines as
 * a class.
 */
export const seats = (): Html =>
  html`${[0, 1, 2, 3].map(
    (seat) => html`
    <div class="kp_player" id="kp_p${seat}">
      <canvas></canvas>
      <span class="kp_ready" role="img" aria-label="${string('buttonReady')}"></span>
      <bdi class="kp_name"></bdi>
      <span class="kp_score"></span>
    </div>`,
  )}`;
