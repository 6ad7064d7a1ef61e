// What several of these modules have to agree on, in pixels.

/** Lines nearer to each other than that can't be told apart. */
export const ALIKE = 5

/** So near to a box a line seems to touch it. */
export const TOUCHING = 3

/** How far from its corners a side is left. */
export const INSET = 8

/** How far beside the middle of a side others leave it. */
export const ASIDE = 16

/** Steps that are shorter are drawn as spikes. */
export const LEAST_STEP = 12

/** When more lines look for their ways at once, nobody looks at a single one, and finding all of them would take long. */
export const MOST_LED = 50
