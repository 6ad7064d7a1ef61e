/*
 * Draws the icons for the AWS types by joining shared shapes into strings, grouped by elements,
 * relationships, diagrams and tools.
 */
import { box, circle, dashed, data, faint, line, path, round, stick } from 'tessaly/static/icons/shapes.mjs'

const cloud = path('M5 11.5a2.5 2.5 0 0 1-.3-5a3.5 3.5 0 0 1 6.8.3a2.4 2.4 0 0 1-.3 4.7z')
const frame = box(1.5, 2.5, 13, 11)

/**
 * A key can hold two type names with a space between, which then share a drawing. The dashed
 * helper takes its outline from data, not a finished shape such as frame.
 */
export const element = {
  'AWSElement AWSService': round(2.5, 2.5, 11, 11, 2) + path('M5.5 6.5h5v5h-5zM8 4.5v2'),
  AWSModel: round(1.5, 1.5, 13, 13, 2) + cloud,
  AWSGroup: frame + path('M1.5 7.5h5v-5'),
  AWSGenericGroup: frame,
  AWSAvailabilityZone: dashed(data.rectangle(1.5, 2.5, 13, 11)),
  AWSSecurityGroup: frame + path('M8 5l2.5 1v2c0 1.5-1 2.5-2.5 3c-1.5-.5-2.5-1.5-2.5-3V6z'),
  AWSResource: circle(8, 8, 5.5) + path('M5.5 8h5M8 5.5v5'),
  AWSGeneralResource: circle(8, 5, 2.5) + path('M3 13.5c.5-6 9.5-6 10 0z'),
  AWSCallout: circle(8, 8, 6.5) + path('M6.5 6.5L8.5 5v6'),
}

export const relationship = { AWSArrow: line + stick }

export const diagram = { AWSDiagram: faint(data.rounded(0.5, 1.5, 15, 13, 2)) + cloud }

export const tool = { 'aws-icon': 'photo-edit' }
