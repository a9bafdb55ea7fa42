import { string } from '../../../core/strings.ts';
import { make, setContent } from '../../../platform/dom.ts';
import { onClick, onHold } from '../../../widgets/taps.ts';
import { fyn } from '../../fyn.ts';
import { type Emote, emotes } from '../../models/emotes.ts';
import { theRecentEmote } from '../../models/recent.ts';
import { type fyn_modal, showModal } from '../dialogs/modal.ts';
import { smokeySimple } from '../dialogs/toast.ts';
import { fyn_tabs } from './tabs.ts';
import { drawEmote, processUserInput } from './userInput.ts';

const LARGE = 38;
const SMALL = 25;
const PER_LEVEL = 5;

type Field = HTMLInputElement | HTMLTextAreaElement;

/** Opens the emotes for a text field, or for whichever one the player is in by then. */
export function emoteButton(field: Field | (() => Field), keepOpen = false): HTMLButtonElement {
  const button = make('button', 'button quiet smily', ':)');
  button.ariaLabel = string('labelEmotes');
  onClick(button, () => showEmotes(typeof field === 'function' ? field() : field, keepOpen));
  return button;
}

/** Lets the player put emotes where the cursor of a text field is. */
export function showEmotes(field: Field, keepOpen = false): void {
  field.blur();
  const levels = fyn.user.emotes ?? {};
  const tabs = [
    { tabId: 'basic', tabName: string('labelBasic'), list: emotes.basic },
    {
      tabId: 'premium',
      tabName: string('labelPremium'),
      list: emotes.premium.filter(({ key }) => levels[key]),
    },
  ] as const;
  const content = make('div', 'modalContainer wide', make('h2', 'title', string('labelEmotes')));
  showModal(content, { id: 'emotes' }, (layer) => {
    const strip = make('div');
    // The field lies beneath this layer.
    const written = make('p', 'written');
    const read = (): void => setContent(written, processUserInput(field.value, 1));
    const place = make('div', 'emoteList');
    if (keepOpen) content.append(written);
    content.append(strip, place);
    read();
    let chosen = false;
    const control = fyn_tabs.on(strip, { tabs });
    const choose = (emote: Emote, level?: number): boolean => {
      if (!write(field, level ? `(${emote.id}:${level})` : emote.alias)) {
        smokeySimple(string('bodyNoRoomForEmote'));
        return true;
      }
      // What comes next is written there, once this layer has given the focus back.
      if (!chosen) layer.closed.hear(() => queueMicrotask(() => field.focus()));
      chosen = true;
      theRecentEmote.add(emote.premium ? 'premium' : 'basic', emote.id);
      if (keepOpen) read();
      else layer.close();
      return keepOpen;
    };
    control.open.hear(({ index }) => show(layer, place, tabs[index]?.list ?? [], choose));
    control.select(0);
  });
}

/** Tells whether the player may go on choosing. */
type Choose = (emote: Emote, level?: number) => boolean;

function show(layer: fyn_modal, place: HTMLElement, list: readonly Emote[], choose: Choose): void {
  setContent(place);
  const [first] = list;
  if (!first) {
    const hint = make('p', 'emptyList', string('bodyEmptyList'), make('br'), string('hintPremiumEmotes'));
    return void place.append(hint);
  }
  const ids = theRecentEmote.list(first.premium ? 'premium' : 'basic');
  const recent = list.filter(({ id }) => ids.includes(id));
  const box = (emote: Emote): HTMLElement => {
    const level = emote.premium ? Number(fyn.user.emotes?.[emote.key]) : 0;
    const button = make('button', 'emoteBox', drawEmote(emote, emote.premium ? LARGE : SMALL));
    if (level) {
      button.append(levelMark(level));
      onHold(button, () => pickLevel(emote, level, choose));
    }
    onClick(button, () => choose(emote, level));
    return button;
  };
  if (recent.length) {
    place.append(
      make('h3', '', string('titleRecent')),
      ...recent.map(box),
      make('h3', '', string('labelAllEmotes')),
    );
  }
  place.append(...list.map(box));
  layer.element.scrollTop = 0;
}

const levelMark = (level: number): HTMLElement => make('small', '', string('labelLvl', level));

/** An emote of a high level can be shown in every size up to it. */
function pickLevel(emote: Emote, highest: number, choose: Choose): void {
  const sizes = make('div', 'emoteList');
  const sideOf = (level: number): number => LARGE + PER_LEVEL * level;
  sizes.style.setProperty('--largest', `${sideOf(highest)}px`);
  const content = make('div', 'modalContainer wide', make('h2', 'title', string('labelLevel')), sizes);
  showModal(content, { id: 'emoteSizePicker' }, (layer) => {
    for (let level = highest; level > 0; level--) {
      const button = make('button', 'emoteBox', drawEmote(emote, sideOf(level)), levelMark(level));
      onClick(button, () => {
        if (!choose(emote, level)) layer.close();
      });
      sizes.append(button);
    }
  });
}

/** Tells whether the field had room for it. */
function write(field: Field, code: string): boolean {
  const { value, maxLength } = field;
  const start = field.selectionStart ?? value.length;
  const end = field.selectionEnd ?? start;
  if (maxLength >= 0 && value.length - (end - start) + code.length > maxLength) return false;
  field.setRangeText(code, start, end, 'end');
  // Whoever follows what the player types follows this, too.
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  return true;
}
