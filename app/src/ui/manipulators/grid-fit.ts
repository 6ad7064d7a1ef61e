/** The grid line at a value or next to it towards zero. */
export const fitToGrid = (grid: number, value: number): number => value - (value % grid)

/**
 * Where a dragged coordinate goes. It leaves the place that it had at the press only beyond the next grid line, or back
 * towards zero; from then on it lies on the grid.
 */
export function dragOnGrid(grid: number, atPress: number, wanted: number): number {
  const rests = grid > 1 && atPress <= wanted && wanted <= fitToGrid(grid, atPress) + grid
  return rests || wanted === atPress ? atPress : fitToGrid(grid, wanted)
}
