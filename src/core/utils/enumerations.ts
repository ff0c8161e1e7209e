/** The kind of record of an item in a proposal or partnership. */
export const LinkTargetType = { Deal: 0, Property: 1, Contact: 2 } as const;
export type LinkTargetType = (typeof LinkTargetType)[keyof typeof LinkTargetType];

export const NetworkWizardKind = { AddNetwork: 0, ExistingNetwork: 1, MyNetwork: 2, NetworkInvite: 3 } as const;
export type NetworkWizardKind = (typeof NetworkWizardKind)[keyof typeof NetworkWizardKind];

/** Purpose for which a form or wizard opens. */
export const FormMode = { New: 0, Edit: 1, ReadOnly: 2 } as const;
export type FormMode = (typeof FormMode)[keyof typeof FormMode];

/** Whether the invoice form starts empty or with a copy. */
export const CopyMode = { New: 0, Duplicate: 1 } as const;
export type CopyMode = (typeof CopyMode)[keyof typeof CopyMode];

/** How a timeline lists the activities to add. Desktops use `SelectPopover`. */
export const ActionListTypeEnum = { PopoverActionList: 0, SelectPopover: 1 } as const;
export type ActionListTypeEnum = (typeof ActionListTypeEnum)[keyof typeof ActionListTypeEnum];

/** Result of `resizeImage`: a `Blob` or a data URL. */
export const ImageOutput = { Blob: 0, Base64: 1 } as const;
export type ImageOutput = (typeof ImageOutput)[keyof typeof ImageOutput];
