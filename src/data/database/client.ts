import { ANDROID_DATABASE_PATH, IOS_LIBRARY_PATH } from '@op-engineering/op-sqlite'
import { PowerSyncDatabase } from '@powersync/react-native'
import { File } from 'expo-file-system'
import { Platform } from 'react-native'
import { APP_SCHEMA } from '../schema/syncSchema'
import type { DatabaseClient } from './holder'
import { tamed } from './sdkWorkarounds'
import { streamFetch } from './streamFetch'

const FOLDER = Platform.OS === 'ios' ? IOS_LIBRARY_PATH : ANDROID_DATABASE_PATH

/** The database on a phone: a file in the app's own folder. */
export const databaseClient: DatabaseClient = {
  open: (fileName) =>
    tamed(
      new PowerSyncDatabase({
        schema: APP_SCHEMA,
        database: { dbFilename: fileName, dbLocation: FOLDER },
        remote: { fetchImplementation: streamFetch },
      }),
    ),

  // The driver itself deletes only through an open database.
  async deleteFile(fileName) {
    const file = new File(`file://${FOLDER}`, fileName)
    if (file.exists) file.delete()
  },
}
