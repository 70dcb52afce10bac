export {
  compressImageToDataUrl,
  dataUrlByteLength,
  fitWithinMaxSide,
  loadImageFromBlob,
} from './attachments/compressImage'
