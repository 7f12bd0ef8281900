import { all } from '@app/feature/bound-rows';
import { changedFields } from '@app/forms/changed-fields';
import type { QuarvDevice } from '@core/model/quarv-device';
import { illuminationOf } from '@features/illumination/illumination.provider';
import {
  formatChannels,
  type Group,
  type IlluminationChannelPara,
  levelAt,
  readIlluminationChannels,
  readChannel,
  writeIlluminationChannels,
} from '@features/illumination/multichannel.provider';
import { map, type Observable, of, switchMap } from 'rxjs';

type Day = IlluminationChannelPara['IlluminationTimes'];

/** Saves what the user has made of a group. What another phone has changed there since it was read stays, and fits to it. */
export const saveGroup = (device: QuarvDevice, asRead: Group, wanted: Group): Observable<true> =>
  hasChanged(device, asRead).pipe(
    switchMap((isChanged) => (isChanged ? readAnew(device, asRead) : of(asRead))),
    switchMap((now) => writeIlluminationChannels(device, now === asRead ? wanted : merged(asRead, wanted, now), now)),
  );

/** Whether it has other members or times by now. To read all of it would take longer than most saves. */
function hasChanged(device: QuarvDevice, asRead: Group): Observable<boolean> {
  const channels = illuminationOf(device);
  return channels.installed().pipe(
    switchMap((installed) => all(installed.map((one) => channels.read(one, ['BelongsToMultichannel'], 'fresh')))),
    switchMap((read) => {
      const members = read.filter(({ BelongsToMultichannel }) => BelongsToMultichannel);
      if (`${members.map(indexOf)}` !== `${asRead.map(indexOf)}`) return of(true);
      // All have the times of the first one.
      const first = members.slice(0, 1).map((one) => channels.read(one, ['IlluminationTimes'], 'fresh'));
      return all(first).pipe(map((now) => `${timesOf(now)}` !== `${timesOf(asRead)}`));
    }),
  );
}

/** Who isn't in the group any more has to say so: one that only can't be read has not left it. */
const readAnew = (device: QuarvDevice, asRead: Group): Observable<Group> =>
  readIlluminationChannels(device).pipe(
    switchMap((now) => {
      const left = asRead.filter((channel) => !memberOf(now, channel));
      return all(left.map(({ resourceIndex }) => readChannel(device, resourceIndex))).pipe(map(() => now));
    }),
  );

function merged(asRead: Group, wanted: Group, now: Group): Group {
  const [before, current] = [formatChannels(asRead), formatChannels(now)];
  const members = [
    // Who was taken out elsewhere has a day of its own by now.
    ...wanted.filter((channel) => !memberOf(asRead, channel) || memberOf(now, channel)),
    ...current.filter((channel) => !memberOf(asRead, channel) && !memberOf(wanted, channel)),
  ].sort((one, other) => one.resourceIndex - other.resourceIndex);
  const hasNewTimes = wanted.length > 0 && `${timesOf(wanted)}` !== `${timesOf(before)}`;
  const times = timesOf(hasNewTimes || !current.length ? wanted : current);

  return members.map((channel) => {
    const [mine, read, theirs] = [wanted, before, current].map((group) => memberOf(group, channel));
    const isMine = mine && (!read || 'IlluminationTimes' in changedFields(read, mine));
    const { IlluminationTimes: day } = isMine ? mine : (theirs ?? channel);
    return { ...channel, IlluminationTimes: atTimes(day, times) };
  });
}

const indexOf = ({ resourceIndex }: IlluminationChannelPara) => resourceIndex;

const memberOf = (group: Group, { resourceIndex }: IlluminationChannelPara) =>
  group.find((channel) => channel.resourceIndex === resourceIndex);

const timesOf = ([first]: Group): readonly number[] => first?.IlluminationTimes.map(({ time }) => time) ?? [];

/** As many points have only moved; else the channel stays as bright as it would have been at each time. */
const atTimes = (day: Day, times: readonly number[]): Day =>
  times.map((time, place) => ({
    time,
    brightness: day.length === times.length ? day[place]!.brightness : levelAt(day, time),
  }));
