/**
 * The face values that the service expects: their name, the slider that sets them, and the value to send if the
 * character has none.
 */
// prettier-ignore
export const FACE_PARAMS: readonly [name: string, slider: string, defaultValue: number][] = [
  ['eye_distance', 'eyeDistance', 0],
  ['eye_tail_lift', 'eyeSlant', 0],
  ['eye_shape', 'eyeShape', 50],
  ['pupil', 'pupilSize', 12],
  ['eyelid_thickness', 'eyeLidHeaviness', 20],
  ['double_eyelid', 'doubleEyelid', 30],
  ['eyebrow_thickness', 'browThickness', 8],
  ['eyebrow_angle', 'browAngle', 0],
  ['eyebrow_spacing', 'browDistance', 28],
  ['nose_length', 'noseLength', 22],
  ['nose_width', 'noseWidth', 12],
  ['nose_bridge', 'noseBridge', 15],
  ['lip_width', 'mouthWidth', 20],
  ['upper_lip_thickness', 'upperLipThickness', 40],
  ['lower_lip_thickness', 'lowerLipThickness', 50],
  ['lip_shape', 'mouthShape', 30],
  ['mouth_corner', 'smileFrown', 0],
]
