export type DeviceType = 'web' | 'android' | 'ios';

/** A device as the server knows it, by the token with which messages reach it. */
export interface NotificationToken {
  token: string;
  device_type?: DeviceType;
  /** The token reaches nobody any more. */
  status?: 'invalid';
}

export const PUSH_KINDS = ['system', 'leads', 'contacts', 'properties', 'email', 'crewtalk', 'social_network'] as const;

/** Which kinds of message a user wants on one channel. */
export type PushPreferenceFlags = Record<(typeof PUSH_KINDS)[number], boolean>;

export interface PushPermissions {
  mobile_permissions: PushPreferenceFlags;
  web_permissions: PushPreferenceFlags;
}
