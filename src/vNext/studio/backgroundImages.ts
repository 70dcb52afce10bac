// For the application-wide watcher, which brings pictures home while the studio is closed.
export {
  collectFinishedImages,
  imagesDoneNotice,
} from './works/finishedImages'
export { saveGeneratedImageToLibrary } from './works/saveGeneratedImage'
