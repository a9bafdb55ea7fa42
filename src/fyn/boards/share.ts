import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { latest } from '../../platform/latest.ts';
import { html } from '../../platform/markup.ts';
import { onClick } from '../../widgets/taps.ts';
import { pickFriend } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { getFriendlyDisplay } from '../models/blocks.ts';
import { getAssetImage } from '../pictures.ts';
import { fyn_userInput, type UserInputOptions } from '../ui/dialogs/textDialog.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { photoOf } from '../ui/players/portrait.ts';
import { opening } from '../ui/screen/opening.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import './texts.ts';

/** Something to share, with the data that the server needs. */
export type Shared =
  | { type: 'farmer'; farmerId: string }
  | { type: 'auction'; auctionId: string | number; image: string; description: string }
  | { type: 'forum'; topicId: string; subjectId: string; subject: string };

const ALL = 'all';
const PHOTO = 120;
/** Characters. The server cuts off longer messages. */
const LONGEST = 200;

interface ShareOptions extends UserInputOptions {
  what: Shared;
}

/** Shares something with all friends or a selected one, with an optional message. */
class ShareDialog extends fyn_userInput<ShareOptions> {
  private sendTo = ALL;
  private readonly latestRequest = latest();

  protected override create(): void {
    super.create();
    const { what } = this.options;
    // A profile is not shared with its own player.
    const except = what.type === 'farmer' ? what.farmerId : undefined;
    const button = make('button', 'button quiet', string('labelAllFriends'));
    onClick(button, () =>
      pickFriend({ all: true, except }, ({ id }) => {
        this.sendTo = id ?? ALL;
        const answered = this.latestRequest();
        if (!id) setContent(button, string('labelAllFriends'));
        else
          getFriendlyDisplay(
            id,
            answered(({ display }) => setContent(button, display)),
          );
      }),
    );
    this.$body.append(make('div', 'shareWith', string('labelShareWith'), button));
  }

  protected override onAction(): void {
    const { what } = this.options;
    const options = { ...fieldsOf(what), sendTo: this.sendTo };
    sendChange(this, (...callbacks) => fyn.api.share(what.type, options, this.text(), ...callbacks), {
      onSuccess: () => {
        this.close();
        smokeySimple(string('bodyShareSent'));
      },
    });
  }
}

/** Returns the ids for the server. It has names and pictures itself. */
function fieldsOf(what: Shared): object {
  if (what.type === 'farmer') return { farmerId: what.farmerId };
  if (what.type === 'auction') return { auctionId: what.auctionId };
  return { topicId: what.topicId, subjectId: what.subjectId };
}

const TITLES = {
  farmer: 'titleShareFarmer',
  auction: 'titleShareAuction',
  forum: 'titleShareForum',
} as const;

export function share(what: Shared): void {
  const answered = opening();
  looksOf(
    what,
    answered((image, description) => {
      ShareDialog.on(make('div'), {
        what,
        title: string(TITLES[what.type]),
        message: html`<span class="shared"><img src="${image}" alt=""><b><bdi>${description}</bdi></b></span>`,
        defaultText: string('bodySomethingAbout'),
        button: string('buttonShare'),
        longest: LONGEST,
      });
    }),
  );
}

function looksOf(what: Shared, callback: (image: string, description: string) => void): void {
  if (what.type === 'auction') return callback(what.image, what.description);
  if (what.type === 'forum') return callback(getAssetImage('forums_50') ?? '', what.subject);
  getFriendlyDisplay(what.farmerId, (farmer) => callback(photoOf(farmer, PHOTO), farmer.display));
}
