import '#lib/signing/chooser.ts'
