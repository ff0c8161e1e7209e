export type DeviceType = 'web' | 'android' | 'ios';

/** A device that can receive pushes, with the token that identifies it. */
export interface NotificationToken {
  token: string;
  device_type?: DeviceType;
  /** The token has expired. */
  status?: 'invalid';
}

export const PUSH_KINDS = ['system', 'leads', 'contacts', 'properties', 'email', 'crewtalk', 'social_network'] as const;

/** The kinds of message that the user wants on one channel. */
export type PushPreferenceFlags = Record<(typeof PUSH_KINDS)[number], boolean>;

export interface PushPermissions {
  mobile_permissions: PushPreferenceFlags;
  web_permissions: PushPreferenceFlags;
}
