/** What the form of a category shows beside its name, colour and comment. */
interface CategoryComponents {
  readonly ReminderSettings?: boolean;
  /** Name and unit are chosen from a list of what people measure. */
  readonly DefaultMeasurementParameters?: boolean;
  readonly MeasurementValues?: boolean;
  /** The reminder can be switched off. */
  readonly EnableReminder?: boolean;
}

/** What the form of an entry shows beside its time and comment. */
interface EventComponents {
  readonly MeasurementValues?: boolean;
  readonly Duration?: boolean;
  readonly State?: boolean;
  readonly Titel?: boolean;
}

interface LogbookChartOptions {
  readonly ChartType: 'scatter' | 'line' | 'variwide';
  /** Its entries are marked by the type's icon. */
  readonly ShowIcon: boolean;
  readonly StatisticsType: 'None' | 'Average' | 'Sum';
  /** How high all entries stand, from 0 to 4, where they have no value. */
  readonly Value?: number;
}

interface LogbookCategoryType {
  readonly ID: number;
  readonly key: string;
  readonly DefaultIcon: string;
  /** People can make categories of it; the others are the device's. */
  readonly Visible: boolean;
  readonly CategoryComponents: CategoryComponents;
  /** None where the device writes the entries. */
  readonly EventComponents?: EventComponents;
  readonly ChartOptions: LogbookChartOptions;
}

export const MEASUREMENT_VALUE = 1;
export const SENSOR = 20;
export const DOSING_PUMP = 21;
/** Types from here on are the device's own. */
export const LOGBOOK_SENSORTYPE_DEVICE_MIN = 20;

const marks = (Value: number): LogbookChartOptions => ({
  ChartType: 'scatter',
  ShowIcon: true,
  StatisticsType: 'None',
  Value,
});

export const LogbookCategoryTypes: readonly LogbookCategoryType[] = [
  {
    ID: 0,
    key: 'NOTE',
    DefaultIcon: 'clipboard',
    Visible: true,
    CategoryComponents: {},
    EventComponents: { State: true, Titel: true },
    ChartOptions: marks(1),
  },
  {
    ID: MEASUREMENT_VALUE,
    key: 'MEASUREMENT_VALUE',
    DefaultIcon: 'flask',
    Visible: true,
    CategoryComponents: {
      ReminderSettings: true,
      DefaultMeasurementParameters: true,
      MeasurementValues: true,
      EnableReminder: true,
    },
    EventComponents: { MeasurementValues: true },
    ChartOptions: { ChartType: 'line', ShowIcon: true, StatisticsType: 'Average' },
  },
  {
    ID: 2,
    key: 'MAINTENANCE',
    DefaultIcon: 'construct',
    Visible: true,
    CategoryComponents: { ReminderSettings: true, EnableReminder: true },
    EventComponents: { Duration: true, Titel: true },
    ChartOptions: marks(2),
  },
  {
    ID: 10,
    key: 'REMINDER',
    DefaultIcon: 'timer',
    Visible: true,
    CategoryComponents: { ReminderSettings: true },
    EventComponents: {},
    ChartOptions: marks(3),
  },
  {
    ID: SENSOR,
    key: 'SENSOR',
    DefaultIcon: 'flask',
    Visible: false,
    CategoryComponents: {},
    ChartOptions: { ChartType: 'line', ShowIcon: false, StatisticsType: 'Average' },
  },
  {
    ID: DOSING_PUMP,
    key: 'DOSING_PUMP',
    DefaultIcon: 'water',
    Visible: false,
    CategoryComponents: {},
    ChartOptions: { ChartType: 'variwide', ShowIcon: true, StatisticsType: 'Sum' },
  },
];

/** What the app doesn't know counts as a note. */
export const getCategoryType = (id: number): LogbookCategoryType =>
  LogbookCategoryTypes.find(({ ID }) => ID === id) ?? LogbookCategoryTypes[0]!;

/** How a note finds the tank. */
export const LogbookNoteStates = [
  { ID: 0, key: 'NONE' },
  { ID: 1, key: 'GOOD', Icon: 'thumbs-up' },
  { ID: 2, key: 'BAD', Icon: 'thumbs-down' },
] as const;

/** What people measure, and in which units: the first one is proposed. */
export const LogbookMeasuringParameters = [
  { key: 'ALKALINITY', units: ['DKH', 'MEQL', 'PPM'] },
  { key: 'CALCIUM', units: ['PPM'] },
  { key: 'IODINE', units: ['PPM'] },
  { key: 'MAGNESIUM', units: ['PPM'] },
  { key: 'NITRATE', units: ['PPM'] },
  { key: 'PHOSPHATE', units: ['MGL', 'PPM'] },
  { key: 'POTASSIUM', units: ['PPM'] },
] as const;

export const LogbookMeasuringUnits = ['DKH', 'MEQL', 'MGL', 'PPM'] as const;
