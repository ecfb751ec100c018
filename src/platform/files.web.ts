// A page has no such files.

export const deleteDocument = async (_name: string): Promise<void> => {}

export const deleteCacheDirectory = async (_name: string): Promise<void> => {}
