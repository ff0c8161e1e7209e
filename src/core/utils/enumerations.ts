/** The kind of record that an item of a proposal or partnership points to. */
export const LinkTargetType = { Deal: 0, Property: 1, Contact: 2 } as const;
export type LinkTargetType = (typeof LinkTargetType)[keyof typeof LinkTargetType];

export const NetworkWizardKind = { AddNetwork: 0, ExistingNetwork: 1, MyNetwork: 2, NetworkInvite: 3 } as const;
export type NetworkWizardKind = (typeof NetworkWizardKind)[keyof typeof NetworkWizardKind];

/** What a form or wizard is opened for. */
export const FormMode = { New: 0, Edit: 1, ReadOnly: 2 } as const;
export type FormMode = (typeof FormMode)[keyof typeof FormMode];

/** How the invoice form opens. */
export const CopyMode = { New: 0, Duplicate: 1 } as const;
export type CopyMode = (typeof CopyMode)[keyof typeof CopyMode];

/** How a timeline offers the activities that can be added: desktops take `SelectPopover`. */
export const ActionListTypeEnum = { PopoverActionList: 0, SelectPopover: 1 } as const;
export type ActionListTypeEnum = (typeof ActionListTypeEnum)[keyof typeof ActionListTypeEnum];

/** What `resizeImage` gives: a binary object or a data address. */
export const ImageOutput = { Blob: 0, Base64: 1 } as const;
export type ImageOutput = (typeof ImageOutput)[keyof typeof ImageOutput];
