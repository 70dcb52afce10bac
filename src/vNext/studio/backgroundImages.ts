// For the application-wide watcher, which brings pictures home while the studio is closed.
export {
  collectFinishedImages,
  type FinishedImages,
  imagesDoneNotice,
} from './works/finishedImages'
export { saveGeneratedImageToLibrary } from './works/saveGeneratedImage'
