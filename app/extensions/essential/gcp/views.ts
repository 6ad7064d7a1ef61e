/*
 * Draws the nodes, users, services, zones and paths of GCP diagrams. The node views share one base
 * class and differ mostly in the shape they return, which also decides whether a shadow is cast.
 * Zones and paths look up their colours by the model's type on each update, so a changed type
 * shows with the next one. For nodes and edges alike, canDelete answers false.
 */
import { Canvas, EdgeView, isA, type View } from 'tessaly/core/core.js'
import {
  isKindOfAny,
  NamedEdgeView,
  NamedNodeView,
  type Shape,
  SIZE_AROUND_OTHERS,
  takeLook,
} from 'tessaly/notation/notation.js'
import type { GCPElement, GCPPath, GCPZone } from './model.js'
import { area, BORDER, card, castShadow, service, user } from './shapes.js'

const DASHED = [4, 4]

export class GCPGeneralNodeView extends NamedNodeView {
  declare model: GCPElement | null
  containerChangeable = true

  constructor() {
    super()
    this.nameLabel.horizontalAlignment = Canvas.AL_LEFT
  }

  getShape(): Shape {
    return area
  }

  canDelete(): boolean {
    return false
  }

  drawShadow(canvas: Canvas): void {
    if (this.getShape().hasShadow) castShadow(canvas, this.getBoundingBox())
  }
}

export class GCPUserView extends GCPGeneralNodeView {
  /**
   * Field initialisers run after the base constructor, so this replaces any line colour set there.
   */
  lineColor = BORDER

  constructor() {
    super()
    this.nameLabel.horizontalAlignment = Canvas.AL_CENTER // as the picture above it
  }

  getShape(): Shape {
    return user
  }
}

export class GCPServiceView extends GCPGeneralNodeView {
  lineColor = BORDER

  getShape(): Shape {
    return service
  }
}

const zoneColors = new Map([
  ['project', '#F6F6F6'],
  ['logical-group', '#E3F2FD'],
  ['region', '#ECEFF1'],
  ['zone', '#FFF3E0'],
  ['sub-network', '#EDE7F6'],
  ['firewall', '#FBE9E7'],
  ['instance-group', '#F9FBE7'],
  ['replica-pool', '#E0F7FA'],
  ['kubernetes-cluster', '#FCE4EC'],
  ['pod', '#E8F5E9'],
  ['account', '#E8EAF6'],
  ['optional', '#FFFFFF'],
  ['system', '#F1F8E9'],
  ['infrastructure-system', '#F3E5F5'],
  ['on-premises', '#EFEBE9'],
  ['external-saas-providers', '#FFEBEE'],
  ['external-data-sources', '#FFF8E1'],
  ['external-thirdparty-infrastructure', '#E0F2F1'],
  ['external-firstparty-infrastructure', '#E1F5FE'],
  ['user', '#FFFFFF'],
])

/** A tinted area around what runs there. */
export class GCPZoneView extends GCPGeneralNodeView {
  declare model: GCPZone | null

  getUsualSize() {
    return SIZE_AROUND_OTHERS
  }

  /**
   * Zones are general nodes too, so one zone can hold another as well as users and services.
   */
  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, 'GCPGeneralNodeView')
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    // A missing model or a type outside the map keeps the fill the view has at this point. The
    // type 'region' gives #ECEFF1.
    this.fillColor = zoneColors.get(this.model?.zoneType ?? '') ?? this.fillColor
  }

  drawObject(canvas: Canvas): void {
    const place = this.getBoundingBox()
    card.fill(canvas, place)
    // Drawn after the fill, which would otherwise cover the inner half of the dashes. The fill for
    // 'optional' is plain white, so the outline is what marks its edge.
    if (this.model?.zoneType === 'optional') card.outline(canvas, place, DASHED)
  }
}

export class GCPGeneralEdgeView extends NamedEdgeView {
  headEndStyle = EdgeView.ES_SOLID_ARROW

  canConnectTo(view: View): boolean {
    return isA(view.model, 'GCPElement')
  }

  canDelete(): boolean {
    return false
  }
}

export const BLUE = '#4284F3'
const GRAY = '#9E9E9E'

const pathLooks = new Map([
  ['primary', { lineColor: BLUE, lineMode: EdgeView.LM_SOLID }],
  ['optional-primary', { lineColor: BLUE, lineMode: EdgeView.LM_DOT }],
  ['secondary', { lineColor: GRAY, lineMode: EdgeView.LM_SOLID }],
  ['optional-secondary', { lineColor: GRAY, lineMode: EdgeView.LM_DOT }],
  ['success', { lineColor: '#34A853', lineMode: EdgeView.LM_SOLID }],
  ['failure', { lineColor: '#EA4335', lineMode: EdgeView.LM_SOLID }],
])

export class GCPPathView extends GCPGeneralEdgeView {
  declare model: GCPPath | null

  constructor() {
    super()
    takeLook(this, 'gcp.path')
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    // Object.assign skips undefined, so an unknown path type leaves colour and line mode alone.
    // 'optional-primary' sets a blue dotted line, 'failure' a red solid one.
    Object.assign(this, pathLooks.get(this.model?.pathType ?? ''))
  }
}
