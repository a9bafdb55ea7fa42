import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { gc_text } from '../../widgets/text.ts';
import type { GamesId } from '../api/records.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { addFavorite, removeFavorite } from '../ui/players/favorites.ts';
import { fyn_friends } from './friendList.ts';
import './texts.ts';

interface PickerOptions extends DialogOptions {
  chosen: (userId: GamesId) => void;
  /** Adds a button that chooses all friends. */
  all?: () => void;
  includeMyself?: boolean;
  except?: GamesId;
}

/** A dialog with the player's friends, who can be filtered by name. */
class FriendDialog extends fyn_dialog<PickerOptions> {
  protected override create(): void {
    super.create();
    this.element.id = 'friendPicker';
    const { chosen, all, includeMyself, except } = this.options;
    const field = gc_text.on(make('div'), { defaultText: string('textSearch'), inline: 0 });
    const list = make('ul', 'scrollBox');
    this.$body.append(field.element, list);
    const friends = fyn_friends.on(list, { chosen, includeMyself, except });
    field.typed.addListener((filter) => friends.setOptions({ filter }));
    if (all) this.addButton({ id: 'selectAll', text: string('labelAllFriends') });
  }

  protected override onAction(): void {
    this.options.all?.();
  }
}

interface PickOptions {
  all?: boolean;
  includeMyself?: boolean;
  /** A friend who is not listed. */
  except?: GamesId;
}

/** Lets the player choose a friend or, if `all` is set, all of them. In that case, there is no id. */
export function pickFriend({ all, ...listed }: PickOptions, chosen: (who: { id?: GamesId }) => void): void {
  const choose = (who: { id?: GamesId }): void => {
    dialog.close();
    chosen(who);
  };
  const dialog = FriendDialog.on(make('div'), {
    title: string('titleChooseFriend'),
    chosen: (id) => choose({ id }),
    all: all ? () => choose({}) : undefined,
    ...listed,
  });
}

/** Lets the player choose their favourite friends. Each tap is saved immediately. */
export function chooseFavorites(): void {
  const dialog = FriendDialog.on(make('div'), {
    title: string('titleChooseFavorite'),
    chosen: (userId) => {
      const row = dialog.element.querySelector(`[data-uid="${CSS.escape(userId)}"]`);
      if (row?.matches('.fav')) removeFavorite(userId);
      else addFavorite(userId);
    },
  });
}
