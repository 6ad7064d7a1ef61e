/** The value at the end of a way from member to member: "_parent.nameLabel.left", "model.regions[0]". */
export const valueAt = (start: any, path: string): any =>
  (path.match(/[^.[\]]+/g) ?? []).reduce((owner, member) => owner?.[member], start)
