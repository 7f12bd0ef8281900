/*
 * Builds the two segments, general and design, that switch between the tabs of a display. The
 * marks are spread last, so a mark replaces a default of the same name.
 */
import type { Segment } from '@app/widgets/segment-bar';
import { addIcons } from 'ionicons';
import { colorPaletteOutline, settingsOutline } from 'ionicons/icons';

// The segments name their icons by text, which finds them once they are registered here.
addIcons({ colorPaletteOutline, settingsOutline });

/** Both tabs of a display's page, with the marks of each. */
export const displaySegments = (marksOf: (tab: 'general' | 'design') => Partial<Segment>): Segment[] => [
  { value: 'general', text: 'MEDRIX_TOUCH.VIEW_GENERAL.TITLE', icon: 'settings-outline', ...marksOf('general') },
  { value: 'design', text: 'MEDRIX_TOUCH.VIEW_DESIGN.TITLE', icon: 'color-palette-outline', ...marksOf('design') },
];
