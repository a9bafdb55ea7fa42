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
  /** Offers all friends at once. */
  all?: () => void;
  includeMyself?: boolean;
  except?: GamesId;
}

/** The friends in a box, to be found by name and tapped. */
class FriendDialog extends fyn_dialog<PickerOptions> {
  protected override create(): void {
    super.create();
    this.element.id = 'friendPicker';
    const { chosen, all, includeMyself, except } = this.options;
    const field = gc_text.on(make('div'), { defaultText: string('textSearch'), inline: 0 });
    const list = make('ul', 'scrollBox');
    this.$body.append(field.element, list);
    const friends = fyn_friends.on(list, { chosen, includeMyself, except });
    field.typed.hear((filter) => friends.setOptions({ filter }));
    if (all) this.addButton({ id: 'selectAll', text: string('labelAllFriends') });
  }

  protected override onAction(): void {
    this.options.all?.();
  }
}

interface PickOptions {
  all?: boolean;
  includeMyself?: boolean;
  /** The friend whom it is about. */
  except?: GamesId;
}

/** Lets the player choose a friend or, where that is offered, all of them: then there is no id. */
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

/** Lets the player say which friends they like best. Each tap counts at once. */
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
