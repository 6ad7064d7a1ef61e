/*
 * Shows the project's diagrams as a grid of small pictures in a tool panel. `refresh` collects the
 * diagrams, the virtual rows ask `#fillRow` for their tiles, and those not painted yet go into a
 * queue that `#paint` works off in short stretches. When a picture is outdated, only the tile's
 * `isPainted` flag is reset; the next filling of its row queues it again. Tiles and the selection
 * are kept by diagram id, because the diagram objects can be replaced.
 */
import { Canvas, Diagram, type Element } from 'tessaly/core/core.js'
import { pictures } from 'tessaly/core/graphics/pictures.js'
import { keepingViews } from 'tessaly/engine/export/keep-views.js'
import { find, make, pageId } from 'tessaly/ui/dom.js'
import { VirtualRows } from 'tessaly/ui/widgets/virtual-rows.js'
import { atRest, whenIdle } from 'tessaly/utils/at-rest.js'
import { onScreenChange } from 'tessaly/utils/screen-change.js'
import { ToolView } from 'tessaly/views/tool-view.js'

const THUMBNAIL_WIDTH = 120
const THUMBNAIL_HEIGHT = 80
/** With the gaps between them, and the names below the pictures. */
const TILE_WIDTH = 128
const ROW_HEIGHT = 108

/** How long the window may paint thumbnails at a stretch, in milliseconds. */
const STRETCH = 8
/** How long it waits for an idle moment. */
const LONGEST_WAIT = 30

/** All diagrams of the project, each as a small picture above its name. Only those in sight are painted. */
export class Thumbnails extends ToolView {
  readonly #list: HTMLElement
  readonly #rows: VirtualRows
  #diagrams: Diagram[] = []
  /** Those that have been in sight, by the identifiers of their diagrams. */
  readonly #tiles = new Map<string, Tile>()
  readonly #unpainted = new Set<Tile>()
  #selected = ''
  #isWaiting = false
  /**
   * The arrow reads `#rows` only when called, which matters because the constructor sets it after
   * this field.
   */
  readonly #refillAtRest = atRest(() => this.#rows.changed())

  constructor() {
    super(app.panelManager.createListPanel('diagram-thumbnails', 'Diagram Thumbnails').element, {
      id: 'diagram-thumbnails',
      commandName: 'Toggle Diagram Thumbnails View',
      button: 'toolbar-diagram-thumbnails-view',
      title: 'Diagram Thumbnails',
      icon: 'thumbnails',
      preference: 'view.diagramThumbnails.visibility',
    })
    this.#list = find(this.element, '.listview')
    Object.assign(this.#list, { role: 'listbox', tabIndex: 0, ariaLabel: 'Diagram Thumbnails' })
    const source = {
      // With 7 diagrams in 3 columns this gives 3 rows, the last with a single tile.
      count: () => Math.ceil(this.#diagrams.length / this.#columns),
      make: () => make('div', 'thumbnail-row'),
      fill: (row: HTMLElement, index: number) => this.#fillRow(row, index),
    }
    this.#rows = new VirtualRows(this.#list, source, ROW_HEIGHT)
    this.#followUser()
    this.#followProject()
    // Comes last, as `refresh` and the listeners rely on `#list` and `#rows` being set.
    this.restore()
  }

  /** Much may have changed since it was last seen. */
  show(): void {
    this.#tiles.clear()
    super.show()
  }

  protected refresh(): void {
    this.#diagrams = app.repository.findAll(each => each instanceof Diagram)
    // Tiles already made get the current object and name; other diagrams get a tile when their row
    // is filled.
    for (const diagram of this.#diagrams) this.#tiles.get(diagram._id)?.show(diagram)
    this.#rows.changed()
  }

  get #columns(): number {
    // A width of 400 gives 392 / 128, so 3 columns. A very narrow list still gets 1, for this
    // number is used as a divisor.
    return Math.max(1, Math.floor((this.#list.clientWidth - 8) / TILE_WIDTH))
  }

  #fillRow(row: HTMLElement, index: number): void {
    const columns = this.#columns
    const tiles = this.#diagrams.slice(index * columns, (index + 1) * columns).map(each => this.#tileOf(each))
    for (const tile of tiles) tile.element.ariaSelected = String(tile.diagram._id === this.#selected)
    // The count catches tiles left over from a longer row, which `every` alone would miss. A row
    // that is already right stays untouched in the page.
    const isRight =
      row.childElementCount === tiles.length && tiles.every((each, i) => each.element === row.children[i])
    if (!isRight) row.replaceChildren(...tiles.map(({ element }) => element))
    for (const tile of tiles) if (!tile.isPainted) this.#paintLater(tile)
  }

  #tileOf(diagram: Diagram): Tile {
    let tile = this.#tiles.get(diagram._id)
    if (!tile) this.#tiles.set(diagram._id, (tile = new Tile(diagram)))
    return tile
  }

  #paintLater(tile: Tile): void {
    this.#unpainted.add(tile)
    // One pending call serves all tiles that are added meanwhile.
    if (this.#isWaiting) return
    this.#isWaiting = true
    whenIdle(() => this.#paint(), LONGEST_WAIT)
  }

  /** Those that have left the page meanwhile wait until they are in sight again. */
  #paint(): void {
    this.#isWaiting = false
    const end = performance.now() + STRETCH
    for (const tile of this.#unpainted) {
      // When time is up, the tile stays in the set and a new call is scheduled for it and the
      // rest. That works only because `#isWaiting` was cleared above; otherwise `#paintLater`
      // would return early.
      if (performance.now() > end) {
        this.#paintLater(tile)
        return
      }
      this.#unpainted.delete(tile)
      // A tile skipped here keeps `isPainted` false, so `#fillRow` queues it again.
      if (tile.element.isConnected && this.isVisible()) tile.paint()
    }
  }

  #followProject(): void {
    const { repository, project, diagrams } = app
    for (const event of ['created', 'deleted'] as const) repository.on(event, this.outdated)
    repository.on('updated', (elements: Element[]) => {
      // Only changes to diagrams themselves, such as a new name, matter here; pictures are renewed
      // by the repaint event below.
      if (elements.some(each => each instanceof Diagram)) this.outdated()
    })
    for (const event of ['projectCreated', 'projectLoaded', 'projectClosed', 'imported'] as const)
      project.on(event, () => {
        this.#tiles.clear()
        this.outdated()
      })
    diagrams.on('repaint', (editor, isOnlySelection) => {
      if (!isOnlySelection) this.#renew([this.#tiles.get(editor.diagram!._id)])
    })
    const renewAll = () => this.#renew(this.#tiles.values())
    pictures.on('arrived', renewAll)
    onScreenChange(renewAll)
  }

  #renew(tiles: Iterable<Tile | undefined>): void {
    // The flag alone paints nothing: it takes the refill for `#fillRow` to find the tile and queue
    // it.
    for (const tile of tiles) if (tile) tile.isPainted = false
    if (this.isVisible()) this.#refillAtRest()
  }

  #followUser(): void {
    const tileAt = ({ target }: Event) =>
      [...this.#tiles.values()].find(({ element }) => element.contains(target as Node))
    this.#list.addEventListener('click', event => {
      const tile = tileAt(event)
      if (!tile) return
      this.#select(tile.diagram)
      // A click on the picture only selects, while one on the name opens the diagram as well.
      if (tile.name.contains(event.target as Node)) open(tile.diagram)
    })
    this.#list.addEventListener('dblclick', event => {
      const tile = tileAt(event)
      if (tile) open(tile.diagram)
    })
    this.#list.addEventListener('keydown', event => {
      const columns = this.#columns
      const steps: Record<string, number> = {
        ArrowLeft: -1,
        ArrowRight: 1,
        ArrowUp: -columns,
        ArrowDown: columns,
      }
      const index = this.#diagrams.findIndex(({ _id }) => _id === this.#selected)
      // Without a selection the index is -1, so the right arrow leads to the first diagram, while
      // Enter and the left arrow find nothing. Other keys have no step, which makes the index NaN
      // and leaves the key to the browser.
      const next = event.key === 'Enter' ? this.#diagrams[index] : this.#diagrams[index + steps[event.key]]
      if (!next) return
      event.preventDefault()
      if (event.key === 'Enter') return open(next)
      this.#rows.reveal(Math.floor(this.#diagrams.indexOf(next) / columns))
      this.#select(next)
    })
  }

  /** The editor stays with its diagram. */
  #select({ _id }: Diagram): void {
    // The tile may hold an outdated object, so the current one is looked up by id. If the diagram
    // is gone, nothing happens.
    const diagram = app.repository.get(_id)
    if (!diagram) return
    this.#selected = _id
    this.#rows.changed()
    app.selections.selectModel(diagram)
  }
}

function open({ _id }: Diagram): void {
  const diagram = app.repository.get(_id)
  if (!diagram) return
  app.modelExplorer.select(diagram, true)
  app.diagrams.setCurrentDiagram(diagram)
  app.diagrams.scrollTo(0, 0)
}

class Tile {
  readonly picture = make('canvas')
  readonly name = make('div', 'name')
  readonly element = make('div', 'thumbnail', this.picture, this.name)
  isPainted = false

  constructor(public diagram: Diagram) {
    this.element.role = 'option'
    this.picture.id = pageId('diagram-thumbnail-canvas', diagram._id)
    this.name.id = pageId('diagram-thumbnail-name', diagram._id)
    this.show(diagram)
  }

  /** Undo may have made a new object of the diagram. */
  show(diagram: Diagram): void {
    this.diagram = diagram
    const name = diagram.getNodeText()
    const owner = (diagram._parent as any)?.name
    this.name.textContent = name
    this.element.title = `${name}${owner ? ` (from ${owner})` : ''} [${diagram.getClassName()}]`
  }

  paint(): void {
    this.isPainted = true
    const { diagram, picture } = this
    const ratio = window.devicePixelRatio || 1
    // A ratio of 2 makes the bitmap 240 by 160 pixels.
    picture.width = THUMBNAIL_WIDTH * ratio // and clears it
    picture.height = THUMBNAIL_HEIGHT * ratio
    const canvas = new Canvas(picture.getContext('2d')!)
    canvas.ratio = ratio
    const { x2, y2 } = diagram.getBoundingBox(app.diagrams.getEditor().canvas)
    // The smaller scale wins, so that both sides fit: x2 = 580 and y2 = 780 give 0.2 and 0.1,
    // hence 0.1. Only the far corner counts, so empty room at the left or top takes up space, too.
    canvas.zoomFactor.setScale(Math.min(THUMBNAIL_WIDTH / (x2 + 20), THUMBNAIL_HEIGHT / (y2 + 20)))
    if (diagram === app.diagrams.getCurrentDiagram()) diagram.paintDiagram(canvas)
    else keepingViews(diagram, () => diagram.drawDiagram(canvas, false))
  }
}
