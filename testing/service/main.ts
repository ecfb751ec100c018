import { CONTROL_PATH } from './control'
import { startService } from './server'

const { KAVRO_SERVICE_PORT, KAVRO_WEB_ORIGIN } = process.env

startService({
  port: Number(KAVRO_SERVICE_PORT ?? 4400),
  ...(KAVRO_WEB_ORIGIN && { webOrigin: KAVRO_WEB_ORIGIN }),
}).then(({ url, syncUrl }) =>
  console.log(`The stand-in service listens on ${url}. Build or start the app with

  EXPO_PUBLIC_KAVRO_API_URL=${url} EXPO_PUBLIC_KAVRO_SYNC_URL=${syncUrl}

Read what it "mails" with

  curl ${url}${CONTROL_PATH}/mails -d '{"email":"you@example.com"}'`),
)
