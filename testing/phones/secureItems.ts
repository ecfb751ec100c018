/** What the system keeps encrypted; on an iPhone it outlives the app. */
export const secureItems = new Map<string, string>()

// The calls of `expo-secure-store` that the app makes.

export const getItemAsync = async (key: string) => secureItems.get(key) ?? null
export const setItemAsync = async (key: string, value: string) => void secureItems.set(key, value)
export const deleteItemAsync = async (key: string) => void secureItems.delete(key)
