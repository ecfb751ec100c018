import { type UserSettingsPatch, updateUserSettings } from '@/data/access/settings'
import { errorName } from '@/platform/errorText'

/** Stores a choice; every control shows what is stored, so one that fails shows by itself. */
export function saveSettings(choice: UserSettingsPatch): void {
  updateUserSettings(choice).catch((error) =>
    console.warn('[settings] выбор не сохранён', errorName(error)),
  )
}
