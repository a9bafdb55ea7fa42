const STEPS = 3;

/** The classes of a row in a list with the class "podium": the first three stand on steps. */
export const stepOf = (index: number): string => (index < STEPS ? `step place${index + 1}` : '');
