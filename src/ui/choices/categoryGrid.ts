/** The least width of a cell before the grid takes fewer columns. */
const CATEGORY_CELL_MIN_WIDTH = 180
const CATEGORY_GRID_MIN_COLUMNS = 2

/** How many columns of cells fit; always the fewest where the grid doesn't adapt. */
export function categoryGridColumns(width: number, gap: number, adaptive: boolean): number {
  if (!adaptive || width <= 0) return CATEGORY_GRID_MIN_COLUMNS
  const fitting = Math.floor((width + gap) / (CATEGORY_CELL_MIN_WIDTH + gap))
  return Math.max(CATEGORY_GRID_MIN_COLUMNS, fitting)
}

/** Cuts a list into rows of `count`; the last one holds the rest. */
export function chunkRows<Item>(items: readonly Item[], count: number): Item[][] {
  const rows: Item[][] = []
  for (let start = 0; start < items.length; start += count) {
    rows.push(items.slice(start, start + count))
  }
  return rows
}
