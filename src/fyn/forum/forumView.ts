import { besideList } from '../ui/screen/besideList.ts';
import { mainArea } from '../ui/screen/screen.ts';
import { kp_fyn_forums } from './home.ts';
import { kp_fyn_thread } from './thread.ts';
import { kp_fyn_threads } from './threads.ts';

/** Opens the forums: a thread, a page of a topic, or the overview of all topics. */
export function openForum({
  sid,
  tid,
  page = '0',
}: {
  sid?: string;
  tid?: string;
  page?: string;
} = {}): void {
  if (sid) kp_fyn_thread.on(besideList(kp_fyn_forums), { threadId: sid });
  else if (tid)
    kp_fyn_threads.on(besideList(kp_fyn_forums), {
      topicId: tid,
      page: Math.max(Number.parseInt(page, 10) || 0, 0),
    });
  else kp_fyn_forums.on(mainArea());
}
