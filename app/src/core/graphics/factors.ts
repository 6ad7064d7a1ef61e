/** How many screen pixels a diagram pixel takes, as a fraction. */
export class ZoomFactor {
  constructor(
    public numer: number,
    public denom: number,
  ) {}

  setScale(value: number): void {
    this.numer = value
    this.denom = 1
  }

  getScale(): number {
    return this.numer / this.denom
  }
}

/** The grid cell to which coordinates snap, in diagram pixels. */
export class GridFactor {
  /** Shared by everybody: never change it. */
  static readonly NO_GRID = new GridFactor(1, 1)

  constructor(
    public width: number,
    public height: number,
  ) {}
}
