/*
 * Draws the icons of the GCP extension from shared outlines: a card for products and services, a
 * hexagon for model and diagram, a person for users. Elements, the path and the diagram are keyed
 * by class name, with two names in one key where they share a drawing.
 */
import { box, circle, data, faint, line, path, round, solidTriangle } from 'tessaly/static/icons/shapes.mjs'

const card = round(1.5, 3.5, 13, 9, 1)
const hexagon = path('M8 4.5l3 1.75v3.5L8 11.5l-3-1.75v-3.5z')
const person = circle(8, 5, 2) + path('M4.5 11.5c.3-4 6.7-4 7 0')

export const element = {
  'GCPElement GCPProduct': card + box(3.5, 5.5, 3, 3) + path('M8.5 6.5h4M8.5 9.5h3'),
  GCPModel: round(1.5, 1.5, 13, 13, 2) + hexagon,
  GCPUser: round(2.5, 1.5, 11, 13, 1) + person,
  GCPZone: round(1.5, 2.5, 13, 11, 1) + path('M3.5 5h4') + faint(data.rectangle(5.5, 7.5, 6, 3)),
  GCPService: card + circle(5, 8, 1.5) + path('M8.5 8h4'),
}

export const relationship = { GCPPath: line + solidTriangle }

export const diagram = { GCPDiagram: faint(data.rounded(0.5, 1.5, 15, 13, 2)) + hexagon }

/**
 * The values are names of icons here, not drawings. What follows gcp-icon-zone- equals the value
 * of a ZK_ constant of GCPZone, so a new kind of zone needs an entry with the same spelling.
 */
export const tool = {
  'gcp-icon': 'photo-edit',
  'gcp-icon-zone-project': 'folder',
  'gcp-icon-zone-logical-group': 'category',
  'gcp-icon-zone-region': 'world',
  'gcp-icon-zone-zone': 'map-pin',
  'gcp-icon-zone-sub-network': 'sitemap',
  'gcp-icon-zone-firewall': 'wall',
  'gcp-icon-zone-instance-group': 'server-2',
  'gcp-icon-zone-replica-pool': 'copy',
  'gcp-icon-zone-kubernetes-cluster': 'hexagons',
  'gcp-icon-zone-pod': 'hexagon',
  'gcp-icon-zone-account': 'id',
  'gcp-icon-zone-optional': 'square-dashed',
  'gcp-icon-zone-system': 'cpu',
  'gcp-icon-zone-infrastructure-system': 'server-cog',
  'gcp-icon-zone-on-premises': 'building',
  'gcp-icon-zone-external-saas-providers': 'cloud',
  'gcp-icon-zone-external-data-sources': 'database',
  'gcp-icon-zone-external-thirdparty-infrastructure': 'cloud-share',
  'gcp-icon-zone-external-firstparty-infrastructure': 'home-link',
  'gcp-icon-zone-user': 'user',
}
