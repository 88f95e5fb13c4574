/*
 * Feeds the recorder of a border fight with ticks and changes of health and checks the log that
 * Finish makes of them. Begin starts the clocks, Tick adds time and samples, and RecordHpChange
 * adds damage, even shortly before Begin. After Finish the log is fixed.
 */
using Xunit;

public sealed class CombatRecorderTests
{
    readonly BorderBlockadeCombatRecorder _recorder = new();

    [Fact]
    public void Battle_time_leaves_out_pauses_and_changes_of_hero()
    {
        // Before the fight has begun, no time counts, and it begins only once.
        _recorder.Tick(9, 9, paused: false, switching: false, partyIndex: 0);
        _recorder.Begin(10);
        // A second beginning would otherwise move the start to 99, after the end.
        _recorder.Begin(99);
        for (int i = 0; i < 4; i++)
            _recorder.Tick(1.5, 1, paused: false, switching: false, partyIndex: 1);
        // Paused and switching at once counts as a pause only, so the time of switching stays at
        // the 3 seconds below.
        _recorder.Tick(5, 5, paused: true, switching: true, partyIndex: 1);
        _recorder.Tick(3, 3, paused: false, switching: true, partyIndex: 1);
        // Neither of these is a time.
        _recorder.Tick(double.NaN, -1, paused: false, switching: false, partyIndex: -7);
        // The wall clock runs from 10 to 30.0005, which gives 20,000 whole milliseconds, pauses
        // included. The battle has 4 * 1.5 seconds.
        BorderBlockadeCombatLog log = _recorder.Finish(30.0005);
        Assert.Equal((6000, 20_000), (log.battleElapsedMilliseconds, log.wallElapsedMilliseconds));
        Assert.Equal(
            (4000, 5000, 3000),
            (log.activeUnscaledMilliseconds, log.pausedMilliseconds, log.switchingMilliseconds)
        );
    }

    [Fact]
    public void Damage_is_the_health_that_the_boss_has_lost_and_healing_gives_none_back()
    {
        // The first blow may fall just before the fight has begun.
        _recorder.RecordHpChange(100, 90, 100, partyIndex: 0);
        _recorder.Begin(0);
        _recorder.RecordHpChange(90, 95, 100, partyIndex: 1);
        // Health below zero counts as zero, so this blow is worth 95 and not 115.
        _recorder.RecordHpChange(95, -20, 100, partyIndex: 1);
        BorderBlockadeCombatLog log = _recorder.Finish(1);
        // What comes after the end changes nothing.
        _recorder.RecordHpChange(100, 0, 100, partyIndex: 1);
        Assert.Same(log, _recorder.Finish(99));
        Assert.Equal((2, 10 + 95, 95), (log.damageEventCount, log.totalHpLoss, log.maxHpLoss));
    }

    [Fact]
    public void Each_second_keeps_who_fought_last_and_the_damage_until_then()
    {
        _recorder.RecordHpChange(100, 90, 100, partyIndex: 0);
        _recorder.Begin(0);
        for (int i = 0; i < 4; i++)
            _recorder.Tick(1.5, 1, paused: false, switching: false, partyIndex: 1);
        _recorder.RecordHpChange(90, 0, 100, partyIndex: 1);
        // Battle time goes 1.5, 3, 4.5, 6, so seconds 2 and 5 have no sample. The last blow falls
        // after the last tick and is still added to second 6.
        Assert.Equal(
            [(0, 0, 10), (1, 1, 10), (3, 1, 10), (4, 1, 10), (6, 1, 100)],
            _recorder.Finish(4).samples.Select(static one => (one.second, one.partyIndex, (int)one.totalHpLoss))
        );
    }

    [Fact]
    public void It_has_room_for_three_minutes()
    {
        const int Room = BorderBlockadeCombatRecorder.MaxSamples,
            Seconds = 200;
        Assert.Equal(3 * 60, Room);
        _recorder.Begin(0);
        // The first tick adds no time, so the seconds run from 0 to 199. The first 180 are kept
        // and the last 20 only counted.
        for (int second = 0; second < Seconds; second++)
            _recorder.Tick(second == 0 ? 0 : 1, 1, paused: false, switching: false, partyIndex: 0);
        BorderBlockadeCombatLog log = _recorder.Finish(Seconds);
        Assert.Equal(
            (Room, Seconds - Room, true, Room - 1),
            (log.samples.Count, log.droppedSamples, log.truncated, log.samples[^1].second)
        );
    }
}
