/** The lines around groups: their colour, and whether they are dashed, say what lies in them. */
export interface Frame {
  color: string
  dash?: number[]
}

const squid = '#232F3E'
const galaxy = '#8C4FFF'
const cosmos = '#E7157B'
const smile = '#ED7100'
const endor = '#7AA116'
const orbit = '#01A88D'
/**
 * One array shared by the dashed frames, so changing it in place would change them all.
 */
const dash = [3, 3]

/** By the picture of the group. */
const frames = new Map<string, Frame>(
  Object.entries({
    'Region.svg': { color: orbit, dash },
    'Private-subnet.svg': { color: orbit },
    'EC2-instance-contents.svg': { color: smile },
    'Spot-Fleet.svg': { color: smile },
    'Elastic-Beanstalk-container.svg': { color: smile },
    'Auto-Scaling-group.svg': { color: smile, dash },
    'Virtual-private-cloud-(VPC).svg': { color: galaxy },
    'Public-subnet.svg': { color: endor },
    'AWS-IoT-Greengrass-Deployment.svg': { color: endor },
    'AWS-IoT-Greengrass.svg': { color: endor },
    'Server-contents.svg': { color: squid },
    'Corporate-data-center.svg': { color: squid },
    'AWS-account.svg': { color: cosmos },
    'AWS-Step-Functions-workflow.svg': { color: cosmos },
  }),
)

/**
 * The picture must match a key exactly, with its case and ending. One without an entry, such as
 * AWS-Cloud.svg, gets a solid black line.
 */
export const frameOf = (picture: string): Frame => frames.get(picture) ?? { color: '#000000' }
/**
 * Spreading false adds nothing, so a solid frame has no dash key at all, rather than one that
 * holds undefined.
 */
export const genericFrame = (isDashed: boolean): Frame => ({ color: squid, ...(isDashed && { dash }) })
export const zoneFrame: Frame = { color: orbit, dash }
export const securityFrame: Frame = { color: '#CB464F' }
