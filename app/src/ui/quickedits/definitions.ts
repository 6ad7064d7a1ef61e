/** What the files in the folders named "quickedits" hold. */
export interface QuickeditFile {
  components: Component[]
  quickedits: Quickedit[]
}

export interface Component {
  id: string
  /** "input", "textarea", "dropdown", "button" or "combo"; any other can't be seen and has only its key. */
  type?: string
  hint?: string
  icon?: string
  /** The way to the value that it shows: "end1.name". */
  property?: string
  /** The property is the view's own, not its model's. */
  'view-only'?: boolean
  command?: string
  'command-arg'?: Record<string, unknown>
  key?: string
  items?: { value: unknown; text: string; icon?: string }[]
  'dropdown-width'?: number
  width?: number
}

/** A component in its place. It may replace any member of the component that it names. */
export interface PlacedComponent extends Component {
  section?: 'main' | 'left' | 'right'
  row?: number
  /** The way to a value of the view that hides the component when it is false. */
  visibility?: string
}

export interface Quickedit {
  id?: string
  /** "UMLClassView", "UMLAssociationView:end1" or "UMLAssociationView.nameLabel". */
  targets: string[]
  'target-diagrams'?: string[]
  /** Ways to pairs of values of the view that have to be the same. */
  'target-tests'?: Record<string, string>
  area?: Area
  components: PlacedComponent[]
}

type Side = 'x1' | 'y1' | 'x2' | 'y2'

/** Ways to coordinates of the view, and what is added to them. */
type Area = Record<Side, string> & { [margin in `${Side}-margin`]?: number }
