// The numbers below are stored in the device records.

export enum WebcamMediaType {
  Image = 0,
  Video = 1,
  MJPEG = 2,
  ONVIF = 3,
  RTSP = 4,
  HLS = 5,
  MPEG_DASH = 6,
  MSS = 7,
}

export enum WebcamAuthenticationMethod {
  None = 0,
  /** The address itself carries the credentials. */
  URL = 1,
  HTTPBasic = 2,
  HTTPDigest = 3,
}

export enum WebcamActionType {
  ZoomIn = 0,
  ZoomOut = 1,
  PanLeft = 2,
  PanRight = 3,
  TiltUp = 4,
  TiltDown = 5,
  PTZSpeedSlow = 6,
  PTZSpeedMedium = 7,
  PTZSpeedFast = 8,
  PresetGoTo0 = 9,
  PresetGoTo1 = 10,
  PresetGoTo2 = 11,
  PresetGoTo3 = 12,
  PresetSave0 = 13,
  PresetSave1 = 14,
  PresetSave2 = 15,
  PresetSave3 = 16,
  Snapshot = 17,
  Download = 18,
  Custom = 19,
}

export interface WebcamAction {
  type: WebcamActionType;
  /** The key of the type's name; the name itself for a custom action. */
  title: string;
  /** The address that makes the camera act. */
  command: string;
}

/** A camera that the user added to a device. */
export interface Webcam {
  ID?: string;
  Name?: string;
  Type?: WebcamMediaType;
  URL?: string;
  AuthenticationMethod?: WebcamAuthenticationMethod;
  User?: string;
  Password?: string;
  /** Seconds between two pictures; 0 for a picture that is fetched once. */
  RefreshCycle?: number;
  Actions?: WebcamAction[];
}
