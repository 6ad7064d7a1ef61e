// The command line asks for these before anything else is loaded.

export const formatNames = ['png', 'jpeg', 'svg'] as const
export type ImageFormat = (typeof formatNames)[number]
