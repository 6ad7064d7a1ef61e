// `Math.max(...values)` fails for some 100,000 values: a call takes no more arguments. These take a whole large diagram.

export const greatest = (values: number[]): number =>
  values.reduce((found, each) => Math.max(found, each), -Infinity)

export const smallest = (values: number[]): number =>
  values.reduce((found, each) => Math.min(found, each), Infinity)
