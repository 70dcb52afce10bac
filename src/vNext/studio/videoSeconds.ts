// Whoever sets the lengths that a video model accepts stays within these.
export { MAX_VIDEO_SECONDS, MIN_VIDEO_SECONDS } from './videos/rules/videoSeconds'
