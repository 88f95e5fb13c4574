/*
 * Checks how a recorder of raid fights sums up times and losses of health between Begin and
 * Finish, and how it keeps one sample per second of battle time up to a limit.
 */
using Xunit;

public sealed class CombatRecorderTests
{
    [Fact]
    public void Battle_time_leaves_out_pauses_and_changes_of_hero()
    {
        var recorder = new BorderBlockadeCombatRecorder();
        // Time before Begin isn't counted, but the loss of 10 is. The second Begin changes
        // nothing, so the wall time is 30 - 10 = 20 seconds.
        recorder.Tick(9, 9, false, false, 0);
        recorder.RecordHpChange(100, 90, 100, 0);
        recorder.Begin(10);
        recorder.Begin(99);
        for (int i = 0; i < 4; i++)
            recorder.Tick(1.5, 1, false, false, 1);
        // A tick that is both paused and switching counts as paused only.
        recorder.Tick(5, 5, paused: true, switching: true, 1);
        recorder.Tick(3, 3, paused: false, switching: true, 1);
        recorder.Tick(double.NaN, -1, false, false, -7);
        recorder.RecordHpChange(90, 95, 100, 1);
        // Health below zero counts as zero, so this costs 95 and the total is 10 + 95 = 105.
        recorder.RecordHpChange(95, -20, 100, 1);
        BorderBlockadeCombatLog log = recorder.Finish(30.0005);
        recorder.RecordHpChange(100, 0, 100, 1);
        Assert.Same(log, recorder.Finish(99));
        Assert.Equal(
            (6000, 20000, 4000, 5000, 3000),
            (
                log.battleElapsedMilliseconds,
                log.wallElapsedMilliseconds,
                log.activeUnscaledMilliseconds,
                log.pausedMilliseconds,
                log.switchingMilliseconds
            )
        );
        Assert.Equal((2, 105, 95), (log.damageEventCount, log.totalHpLoss, log.maxHpLoss));
        Assert.Equal(
            "0:0:10 1:1:10 3:1:10 4:1:10 6:1:105",
            string.Join(
                " ",
                log.samples.Select(static sample => $"{sample.second}:{sample.partyIndex}:{sample.totalHpLoss}")
            )
        );
    }

    [Fact]
    public void It_has_room_for_three_minutes()
    {
        var recorder = new BorderBlockadeCombatRecorder();
        recorder.Begin(0);
        // The battle time runs from 0 to 199, which makes 200 samples: seconds 0 to 179 are kept
        // and the last 20 are dropped.
        for (int i = 0; i < 200; i++)
            recorder.Tick(i == 0 ? 0 : 1, 1, false, false, 0);
        BorderBlockadeCombatLog log = recorder.Finish(200);
        Assert.Equal(
            (180, 20, true, 179),
            (log.samples.Count, log.droppedSamples, log.truncated, log.samples[^1].second)
        );
    }
}
