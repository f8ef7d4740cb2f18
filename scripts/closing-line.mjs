/** Ends a test run with the tests that passed only at the second try, and one line with the result. */
export default class ClosingLine {
  counts = { passed: 0, failed: 0, skipped: 0 }
  flaky = []

  onBegin(_config, suite) {
    this.suite = suite
  }

  onEnd() {
    for (const test of this.suite?.allTests() ?? []) {
      const outcome = test.outcome()
      if (outcome === 'flaky') this.flaky.push(test.titlePath().filter(Boolean).join(' › '))
      if (outcome === 'skipped') this.counts.skipped++
      else if (outcome === 'unexpected') this.counts.failed++
      else this.counts.passed++
    }
  }

  onExit() {
    for (const name of this.flaky) console.log(`Passed only at the second try: ${name}`)
    const { passed, failed, skipped } = this.counts
    console.log(`${passed} passed, ${failed} failed${skipped ? `, ${skipped} skipped` : ''}`)
  }

  printsToStdio() {
    return false
  }
}
