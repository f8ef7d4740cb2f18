/** Ends a test run with the one line that says how it went. */
export default class ClosingLine {
  counts = { passed: 0, failed: 0, skipped: 0 }

  onBegin(_config, suite) {
    this.suite = suite
  }

  onEnd() {
    for (const test of this.suite?.allTests() ?? []) {
      const outcome = test.outcome()
      if (outcome === 'skipped') this.counts.skipped++
      else if (outcome === 'unexpected') this.counts.failed++
      else this.counts.passed++
    }
  }

  onExit() {
    const { passed, failed, skipped } = this.counts
    console.log(`${passed} passed, ${failed} failed${skipped ? `, ${skipped} skipped` : ''}`)
  }

  printsToStdio() {
    return false
  }
}
