/** The names of the fields to read from the caller's records. */
export interface AdvancedSelectFields {
  itemValueField?: string;
  /** Tells items apart; by default their value does. */
  itemKeyField?: string;
  itemTextField?: string;
  itemSubTextField?: string;
  /** The second text is the user's own name for the item. */
  isNamed?: boolean;
  /** The field of an item that holds the key of its group in the list of groups. */
  itemGroupField?: string;
  groupValueField?: string;
  groupKeyField?: string;
  groupTextField?: string;
}

export interface AdvancedSelectGroup {
  Title: string;
  Key: unknown;
}

export interface AdvancedSelectItem {
  Title: string;
  SubTitle?: string;
  Key: unknown;
  /** What is handed back for the item when it is ticked. */
  Data: unknown;
  Group?: AdvancedSelectGroup;
}

export interface AdvancedSelectSource extends AdvancedSelectFields {
  items?: readonly object[];
  groups?: readonly object[];
}

export const read = (record: object, field?: string): unknown => (field ? Reflect.get(record, field) : undefined);
const text = (value: unknown): string => (value === undefined || value === null ? '' : String(value));

const order = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });

/** The entries of the list, those of a group together and those without one last. */
export function advancedSelectItems({ items = [], groups, ...fields }: AdvancedSelectSource): AdvancedSelectItem[] {
  const groupKeyField = fields.groupKeyField ?? fields.groupValueField;
  // Without a list of their own, the groups are what the items name.
  const groupField = (groups && fields.itemGroupField) || groupKeyField;
  const byKey = new Map<unknown, AdvancedSelectGroup>();
  for (const record of groupKeyField ? (groups ?? items) : []) {
    const Key = read(record, groupKeyField);
    if (Key !== undefined && Key !== null && !byKey.has(Key)) {
      byKey.set(Key, { Key, Title: text(read(record, fields.groupTextField)) });
    }
  }
  return items
    .map((record) => ({
      Title: text(read(record, fields.itemTextField)),
      SubTitle: text(read(record, fields.itemSubTextField)),
      Key: read(record, fields.itemKeyField ?? fields.itemValueField),
      Data: read(record, fields.itemValueField),
      Group: byKey.get(read(record, groupField)),
    }))
    .sort((one, other) => {
      if (!one.Group !== !other.Group) return one.Group ? -1 : 1;
      return (
        order.compare(text(one.Group?.Key), text(other.Group?.Key)) || order.compare(text(one.Key), text(other.Key))
      );
    });
}
