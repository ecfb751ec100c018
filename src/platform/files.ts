/** Deletes a file among the app's documents, if it is there. */
export async function deleteDocument(name: string): Promise<void> {
  const { File, Paths } = await import('expo-file-system')
  const file = new File(Paths.document, name)
  if (file.exists) file.delete()
}

/** Deletes a directory of the app's cache, if it is there. */
export async function deleteCacheDirectory(name: string): Promise<void> {
  const { Directory, Paths } = await import('expo-file-system')
  const directory = new Directory(Paths.cache, name)
  if (directory.exists) directory.delete()
}
