const STEPS = 3;

/** Returns the classes for a row of a list with the class "podium". The first three are on steps. */
export const stepOf = (index: number): string => (index < STEPS ? `step place${index + 1}` : '');
