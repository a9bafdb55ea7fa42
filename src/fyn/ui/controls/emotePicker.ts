import { string } from '../../../core/strings.ts';
import { make, setContent } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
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

/** Creates a button that opens the emotes for a text field. With a function, the field is determined on tap. */
export function emoteButton(field: Field | (() => Field), keepOpen = false): HTMLButtonElement {
  const button = make('button', 'button quiet smily', make('span', '', ':)'));
  button.ariaLabel = string('labelEmotes');
  onClick(button, () => showEmotes(typeof field === 'function' ? field() : field, keepOpen));
  return button;
}

/** Lets the player insert emotes at the cursor of a text field. */
export function showEmotes(field: Field, keepOpen = false): void {
  field.blur();
  const levels = fyn.user.emotes ?? {};
  const tabs = [
    { tabId: 'basic', tabName: string('labelBasic'), list: emotes.basic },
    {
      tabId: 'premium',
      tabName: string('labelPremium'),
      list: emotes.premium.filter(({ key }) => levels[key]),
      hint: string('hintPremiumEmotes'),
    },
  ];
  const content = make('div', 'modalContainer wide', make('h2', 'title', string('labelEmotes')));
  showModal(content, { id: 'emotes' }, (layer) => {
    const strip = make('div');
    const place = make('div', 'emoteList');
    if (keepOpen) content.append(writtenIn(field, layer));
    content.append(strip, place);
    let chosen = false;
    const control = fyn_tabs.on(strip, { tabs });
    const choose = (emote: Emote, level?: number): boolean => {
      if (!write(field, level ? `(${emote.id}:${level})` : emote.alias)) {
        smokeySimple(string('bodyNoRoomForEmote'));
        return true;
      }
      // After the dialog, the player continues typing in the field. The closing dialog moves the focus itself, so this
      // waits for it.
      if (!chosen) layer.closed.addListener(() => queueMicrotask(() => field.focus()));
      chosen = true;
      theRecentEmote.add(emote.premium ? 'premium' : 'basic', emote.id);
      if (!keepOpen) layer.close();
      return keepOpen;
    };
    control.open.addListener(({ index }) => {
      const { list = [], hint } = tabs[index] ?? {};
      if (list.length) show(place, list, { field, keepOpen, choose });
      else setContent(place, make('p', 'emptyList', html`${string('bodyEmptyList')}<br>${hint}`));
      place.scrollTop = 0;
    });
    control.select(0);
  });
}

interface Choice {
  field: Field;
  keepOpen: boolean;
  /** Returns whether the player can choose another emote. */
  choose: (emote: Emote, level?: number) => boolean;
}

/** Shows the text of the field, which is hidden below the dialog. */
function writtenIn(field: Field, layer: fyn_modal): HTMLElement {
  const line = make('p', 'written');
  const read = (): void => setContent(line, processUserInput(field.value, 1));
  field.addEventListener('input', read);
  layer.addCleanup(() => field.removeEventListener('input', read));
  read();
  return line;
}

function show(place: HTMLElement, list: readonly Emote[], choice: Choice): void {
  const ids = theRecentEmote.list(list[0]?.premium ? 'premium' : 'basic');
  const recent = list.filter(({ id }) => ids.includes(id));
  const box = (emote: Emote): HTMLElement => {
    const level = emote.premium ? Number(fyn.user.emotes?.[emote.key]) : 0;
    const button = make('button', 'emoteBox', drawEmote(emote, emote.premium ? LARGE : SMALL));
    if (level) {
      button.append(levelMark(level));
      onHold(button, () => pickLevel(emote, level, choice));
    }
    onClick(button, () => choice.choose(emote, level));
    return button;
  };
  setContent(place);
  if (recent.length) {
    place.append(
      make('h3', '', string('titleRecent')),
      ...recent.map(box),
      make('h3', '', string('labelAllEmotes')),
    );
  }
  place.append(...list.map(box));
}

const levelMark = (level: number): HTMLElement => make('small', '', string('labelLvl', level));

/** Lets the player choose a size. An emote can be shown in every size up to its level. */
function pickLevel(emote: Emote, highest: number, { field, keepOpen, choose }: Choice): void {
  const sizes = make('div', 'emoteList');
  const sideOf = (level: number): number => LARGE + PER_LEVEL * level;
  sizes.style.setProperty('--largest', `${sideOf(highest)}px`);
  const content = make('div', 'modalContainer wide', make('h2', 'title', string('labelLevel')));
  showModal(content, { id: 'emoteSizePicker' }, (layer) => {
    if (keepOpen) content.append(writtenIn(field, layer));
    content.append(sizes);
    for (let level = highest; level > 0; level--) {
      const button = make('button', 'emoteBox', drawEmote(emote, sideOf(level)), levelMark(level));
      onClick(button, () => {
        if (!choose(emote, level)) layer.close();
      });
      sizes.append(button);
    }
  });
}

/** Inserts an emote. Returns false if there is no space left in the field. */
function write(field: Field, code: string): boolean {
  const { value, maxLength } = field;
  const start = field.selectionStart ?? value.length;
  const end = field.selectionEnd ?? start;
  if (maxLength >= 0 && value.length - (end - start) + code.length > maxLength) return false;
  field.setRangeText(code, start, end, 'end');
  // Notifies the listeners of the field, as typing does.
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  return true;
}
