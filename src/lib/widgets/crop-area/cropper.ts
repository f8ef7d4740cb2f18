import 'cropperjs/dist/cropper.css'

export { default as Cropper } from 'cropperjs'
