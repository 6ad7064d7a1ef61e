/*
 * Holds the model of GCP diagrams: elements that carry a picture, zones that contain other
 * elements, and paths that link them. A common base class lets the zone and the diagram accept
 * elements by one name instead of a list. Subclasses set the folder and file of their first
 * picture.
 */
import { Diagram, DirectedRelationship, type Element, ExtensibleModel, isA } from 'tessaly/core/core.js'
import { isKindOfAny } from 'tessaly/notation/notation.js'

/**
 * Merges with the class of the same name, which gives it the typed fields of the metamodel without
 * initialising them here.
 */
export interface GCPElement extends Fields.GCPElement {}

export class GCPElement extends ExtensibleModel {
  /** Where the pictures for elements of this class lie, below the folder of all pictures. */
  __assetBaseDir = ''
}

export class GCPUser extends GCPElement {
  /**
   * Overrides the empty folder of the base class; the file name in icon belongs to this folder, so
   * the two must change together.
   */
  __assetBaseDir = 'gcp/users-and-devices'
  icon = 'users.png'
}

export interface GCPZone extends Fields.GCPZone {}

export class GCPZone extends GCPElement {
  /**
   * These strings also end the names of the zone icons, as in gcp-icon-zone-project.
   */
  static readonly ZK_PROJECT = 'project'
  static readonly ZK_LOGICAL_GROUP = 'logical-group'
  static readonly ZK_REGION = 'region'
  static readonly ZK_ZONE = 'zone'
  static readonly ZK_SUB_NETWORK = 'sub-network'
  static readonly ZK_FIREWALL = 'firewall'
  static readonly ZK_INSTANCE_GROUP = 'instance-group'
  static readonly ZK_REPLICA_POOL = 'replica-pool'
  static readonly ZK_KUBERNETES_CLUSTER = 'kubernetes-cluster'
  static readonly ZK_POD = 'pod'
  static readonly ZK_ACCOUNT = 'account'
  static readonly ZK_OPTIONAL = 'optional'
  static readonly ZK_SYSTEM = 'system'
  static readonly ZK_INFRASTRUCTURE_SYSTEM = 'infrastructure-system'
  static readonly ZK_ON_PREMISES = 'on-premises'
  static readonly ZK_EXTERNAL_SAAS_PROVIDERS = 'external-saas-providers'
  static readonly ZK_EXTERNAL_DATA_SOURCES = 'external-data-sources'
  static readonly ZK_EXTERNAL_THIRDPARTY_INFRASTRUCTURE = 'external-thirdparty-infrastructure'
  static readonly ZK_EXTERNAL_FIRSTPARTY_INFRASTRUCTURE = 'external-firstparty-infrastructure'
  static readonly ZK_USER = 'user'

  canContainKind(kind: string): boolean {
    // GCPZone is itself a GCPElement, so zones can be nested; a GCPPath is not one.
    return isKindOfAny(kind, 'GCPElement')
  }
}

export interface GCPProduct extends Fields.GCPProduct {}

export class GCPProduct extends GCPElement {
  __assetBaseDir = 'gcp/products'
  /**
   * Icon and product name describe the same product and are set as a pair.
   */
  icon = 'Compute-Engine.svg'
  product = 'Compute Engine'
}

export class GCPService extends GCPElement {
  __assetBaseDir = 'gcp/services'
  icon = 'Application-System.png'
}

export interface GCPPath extends Fields.GCPPath {}

export class GCPPath extends DirectedRelationship {
  static readonly PK_PRIMARY = 'primary'
  static readonly PK_OPTIONAL_PRIMARY = 'optional-primary'
  static readonly PK_SECONDARY = 'secondary'
  static readonly PK_OPTIONAL_SECONDARY = 'optional-secondary'
  static readonly PK_SUCCESS = 'success'
  static readonly PK_FAILURE = 'failure'
}

export class GCPDiagram extends Diagram {
  layoutDirection = Diagram.LD_BT

  canAcceptModel(model: Element): boolean {
    // Paths need a name of their own here, as they descend from DirectedRelationship and not from
    // GCPElement.
    return isA(model, 'Hyperlink', 'Diagram', 'GCPElement', 'GCPPath')
  }
}
