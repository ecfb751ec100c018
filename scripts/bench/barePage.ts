import { createElement } from 'react'
import { createRoot } from 'react-dom/client'
import { databaseClient } from '@/data/database/client'

// The least that a page like Kavro's can do: load React, open the database, draw something.

async function open() {
  await databaseClient.open('kavro.db').waitForReady()
  createRoot(document.body).render(createElement('p', { 'data-testid': 'bare' }, 'Ready'))
}

open()
