/** The value at the end of a way from member to member: "_parent.nameLabel.left". */
export const valueAt = (start: any, path: string): any =>
  path.split('.').reduce((owner, member) => owner?.[member], start)
