import { useEffect, useState } from 'react'
import { Text, View } from 'react-native'
import { db, ensureDatabaseReady } from '@/data/database'
import { ensureCurrentUser } from '@/data/owner/owner'
import { initAuth } from '@/services'

/** Opens the database, finds its owner, and tells how many there are: always one. */
async function readFirstFigures(): Promise<string> {
  await initAuth()
  await ensureDatabaseReady()
  const { settings } = await ensureCurrentUser()
  const owners = await db.selectFrom('userSettings').select('id').execute()
  return `${owners.length} ${settings.mainCurrency} ${settings.userId}`
}

export default function FirstPage() {
  const [figures, setFigures] = useState('')
  useEffect(() => {
    readFirstFigures().then(setFigures, (error: unknown) => setFigures(String(error)))
  }, [])
  return (
    <View>
      <Text>Kavro</Text>
      <Text testID="first-figures">{figures}</Text>
    </View>
  )
}
