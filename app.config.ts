import type { ConfigContext, ExpoConfig } from 'expo/config'
import { CodeGenerator, withMainActivity } from 'expo/config-plugins'

// What each deployment has its own of. All else that phones are told is in app.json.

/** The host of the web app, whose invitations open in the app on phones. */
const [, linkHost] =
  process.env.EXPO_PUBLIC_KAVRO_WEB_ORIGIN?.trim().match(/^https:\/\/([^/:]+)/i) ?? []

/** Firebase's description of the Android app, which can't register for pushes without it. */
const googleServicesFile = process.env.KAVRO_GOOGLE_SERVICES_FILE

export default ({ config }: ConfigContext): ExpoConfig =>
  withLatestLink({
    ...config,
    name: config.name ?? 'Kavro',
    slug: config.slug ?? 'kavro',
    ios: {
      ...config.ios,
      ...(linkHost && { associatedDomains: [`applinks:${linkHost}`] }),
    },
    android: {
      ...config.android,
      ...(googleServicesFile && { googleServicesFile }),
      ...(linkHost && {
        intentFilters: [
          {
            action: 'VIEW',
            autoVerify: true,
            category: ['BROWSABLE', 'DEFAULT'],
            data: [{ scheme: 'https', host: linkHost, path: '/join' }],
          },
        ],
      }),
    },
  })

/**
 * Android often ends the app in the background and keeps its window for later, with the link or push
 * that had first opened it: the app would follow that each time anew. A link that brings the window
 * back comes before the app's code can hear of it, which then asks the window.
 */
function withLatestLink(config: ExpoConfig): ExpoConfig {
  return withMainActivity(config, (edited) => {
    const insert = (tag: string, offset: number, newSrc: string) => {
      const src = edited.modResults.contents
      const place = { tag, offset, anchor: /override fun onCreate\(/, comment: '//' }
      edited.modResults.contents = CodeGenerator.mergeContents({ src, newSrc, ...place }).contents
    }
    insert('kavro-old-link', 1, FORGET_OLD_LINK)
    insert('kavro-new-link', 0, KEEP_NEW_LINK)
    return edited
  })
}

const INTENT = 'android.content.Intent'

const FORGET_OLD_LINK = `
    val fromHistory = (intent.flags and ${INTENT}.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0
    if (savedInstanceState != null || fromHistory) intent = ${INTENT}(${INTENT}.ACTION_MAIN)`

const KEEP_NEW_LINK = `
  override fun onNewIntent(intent: ${INTENT}) {
    setIntent(intent)
    super.onNewIntent(intent)
  }
`
