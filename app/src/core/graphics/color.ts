/**
 * Named CSS hex strings; BLACK must stay valid, because Canvas falls back on it.
 */
export const Color = {
  BLACK: '#000000',
  WHITE: '#FFFFFF',
  DARK_GRAY: '#404040',
  LIGHT_GRAY: '#C0C0C0',
  RED: '#FF0000',
  GREEN: '#00FF00',
  BLUE: '#0000FF',
  CYAN: '#00FFFF',
  MAGENTA: '#FF00FF',
  ORANGE: '#FFC800',
  PINK: '#FFAFAF',
  YELLOW: '#FFFF00',
} as const
