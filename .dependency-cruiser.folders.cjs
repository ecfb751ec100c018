const { options } = require('./.dependency-cruiser.cjs')

// Apart from the other rules because tests are left out: they reach across all folders.
module.exports = {
  forbidden: [
    {
      name: 'no-folder-circles',
      comment: 'Folders that need each other are one folder, or a third one stands below both.',
      severity: 'error',
      scope: 'folder',
      from: { path: '^src/(services|data|sync|ui|shell|features)/' },
      to: { circular: true },
    },
  ],
  options: { ...options, exclude: { path: '\\.test\\.tsx?$' } },
}
