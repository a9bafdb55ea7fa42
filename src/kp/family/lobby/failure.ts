import type { ApiError } from '../../../core/http.ts';
import { isText, string } from '../../../core/strings.ts';
import { Alert } from '../../../widgets/alert.ts';
import { reasonOf } from '../../errors.ts';

/** Tells about a failure: in the words for what was tried, where there are any, else in the service's own. */
export function tellFailure(
  title: string,
  context: string,
  status: number,
  error: ApiError,
  closed?: () => void,
): void {
  const key = `error${context}${status}`;
  Alert.start(title, isText(key) ? string(key) : reasonOf({ ...error, status }), undefined, closed);
}
