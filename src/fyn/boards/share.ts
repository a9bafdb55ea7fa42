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
import { act } from '../ui/screen/act.ts';
import { opening } from '../ui/screen/opening.ts';
import './texts.ts';

/** What can be shared, with what the service asks to know of it. */
export type Shared =
  | { type: 'farmer'; farmerId: string }
  | { type: 'auction'; auctionId: string | number; image: string; description: string }
  | { type: 'forum'; topicId: string; subjectId: string; subject: string };

const ALL = 'all';
const PHOTO = 120;
/** Friends read no more. */
const LONGEST = 200;

interface ShareOptions extends UserInputOptions {
  what: Shared;
}

/** Tells friends about something, with a few words or none: all of them, or the one whom the player picks. */
class ShareDialog extends fyn_userInput<ShareOptions> {
  private sendTo = ALL;
  private readonly question = latest();

  protected override create(): void {
    super.create();
    const { what } = this.options;
    // Nobody is invited to meet themselves.
    const except = what.type === 'farmer' ? what.farmerId : undefined;
    const button = make('button', 'button quiet', string('labelAllFriends'));
    onClick(button, () =>
      pickFriend({ all: true, except }, ({ id }) => {
        this.sendTo = id ?? ALL;
        const answered = this.question();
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
    act(this, (...heard) => fyn.api.share(what.type, options, this.text(), ...heard), {
      done: () => {
        this.close();
        smokeySimple(string('bodyShareSent'));
      },
    });
  }
}

/** The service knows what a thing is called, and how it looks. */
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
