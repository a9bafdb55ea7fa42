import { string, type TextKey } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { reportUser as sendReport } from '../../vod/user/profile.ts';
import { User } from '../../vod/user/user.ts';
import { busyEvenIfClosed } from '../../widgets/busy.ts';
import { onClick } from '../../widgets/taps.ts';
import type { GamesId } from '../api/records.ts';
import { showBlock, showRemoveFriend } from '../doors.ts';
import { getFriendlyDisplay } from '../models/blocks.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { fyn_report, type ReportOptions } from '../ui/dialogs/report.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { offerCredits } from '../ui/money/offers.ts';
import { photoOf } from '../ui/players/portrait.ts';
import { opening } from '../ui/screen/opening.ts';
import './texts.ts';

interface PlayerReportOptions extends ReportOptions {
  userId: GamesId;
}

/** Reasons for a report. Those with `help` offer a solution instead. Only the others are sent to the staff. */
const REASONS: { id: string; label: TextKey; help?: (userId: GamesId) => unknown }[] = [
  { id: 'noReason', label: 'labelReportNoReason', help: showRandomMsg },
  { id: 'fancyFarm', label: 'labelReportFancyFarm', help: () => offerCredits(string('bodyPimpUpFarm')) },
  { id: 'inactive', label: 'labelReportInactive', help: showRemoveFriend },
  { id: 'spamming', label: 'labelReportSpamming', help: showBlock },
  { id: 'illegal', label: 'labelReportIllegal' },
];

/** Pixels. Width and height of the requested photo. */
const PHOTO = 200;
/** Minimum number of characters. A shorter report is not specific enough. */
const SHORTEST = 25;

class PlayerReport extends fyn_report<PlayerReportOptions> {
  private readonly field = make('textarea', 'noteField');
  private readonly step = make('div', 'reportText field');

  protected override create(): void {
    super.create();
    this.element.classList.add('userReport');
    const { field, step } = this;
    field.placeholder = string('textExplainReport');
    field.ariaLabel = field.placeholder;
    const send = make('button', 'button report', string('buttonSendReport'));
    step.hidden = true;
    step.append(field, make('small', '', `${string('bodyReportMsg')} ${string('bodyReportMsg2')}`), send);
    this.$body.append(step);
    onClick(send, () => this.ask());
    this.reported.addListener((id) => this.choose(id));
  }

  private choose(id: string): void {
    const { userId } = this.options;
    const help = REASONS.find((reason) => reason.id === id)?.help;
    if (help) {
      this.close();
      help(userId);
      return;
    }
    this.step.hidden = false;
    this.field.focus();
    this.step.scrollIntoView({ block: 'nearest' });
  }

  private ask(): void {
    const text = this.field.value.trim();
    if (text.length < SHORTEST) return smokeySimple(string('bodyProvideInfo'));
    const question = { title: string('titleReportConfirm'), body: string('bodyReportMsg2') };
    confirm(
      question,
      this.whileAlive(() => this.send(text)),
    );
  }

  /** If sending fails, the report stays open for another try. */
  private send(text: string): void {
    const answered = busyEvenIfClosed(this);
    sendReport(
      User.instance,
      this.options.userId,
      text,
      answered(() => {
        this.close();
        smokeySimple(string('bodyThankReport'));
      }),
      answered(() => smokeySimple(string('bodyActionFailed'))),
    );
  }
}

const ANSWERS = [1, 2, 3, 4, 5, 6, 7] as const;

/** Answers a report without a reason with a random joke. */
function showRandomMsg(): void {
  const answer = ANSWERS[Math.floor(Math.random() * ANSWERS.length)] ?? 1;
  smokeySimple(string(`bodyRandomMsg${answer}`));
}

/** Asks what is wrong with a player, and offers help. */
export function reportUser(userId: GamesId): void {
  const answered = opening();
  getFriendlyDisplay(
    userId,
    answered((profile) => {
      PlayerReport.on(make('div'), {
        userId,
        title: string('titleReportQuestion'),
        image: photoOf(profile, PHOTO),
        description: profile.realName ?? profile.display,
        options: REASONS.map(({ id, label }) => ({ id, label: string(label) })),
      });
    }),
  );
}
