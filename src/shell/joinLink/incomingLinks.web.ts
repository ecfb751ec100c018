// Here links come with the address of the page, which `useLinkInAddress` reads.

export function followJoinLinks(): void {}

export function readLaunchLink(): void {}
