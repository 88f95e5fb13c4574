/*
 * Checks the hint for the coming foe, which is worked out afresh from the run's state and a time.
 * The run has to be advanced to that time first.
 */
using Xunit;
using static MoonCollectDirection;

public sealed class MoonCollectTimingCueTests
{
    [Fact]
    public void The_next_foes_are_pointed_out_two_beats_ahead()
    {
        MoonCollectRhythmRun run = Songs.Chart("8 Up", "9 Left double").WithRoles().Run();
        run.Advance(2.9);
        Assert.Equal(default, Next(2.9));
        run.Advance(3.5);
        // Two beats are one second, so half a second before the hit the approach is 0.5.
        Assert.Equal(
            new(visible: true, good: false, perfect: false, note: 0, secondsToHit: 0.5, approach: 0.5f),
            Next(3.5)
        );
        Assert.Equal(1, Next(3.5, after: 0).note);
        Assert.Equal(1, MoonCollectTimingCue.Evaluate(run, Left, 3.6, Songs.Good, Songs.Perfect).note);
        Assert.Equal((true, true), (Next(4.05).good, Next(4.05).perfect));
        run.Attack(Up, 4.05);
        run.Attack(Left, 4.5);
        // The skeleton's guard is broken, so the cue now points to its second blow at 4.75.
        Assert.Equal((1, 0.25), (Next(4.5).note, Next(4.5).secondsToHit));

        MoonCollectTimingCue Next(double time, int after = -1) =>
            MoonCollectTimingCue.Next(run, time, Songs.Good, Songs.Perfect, after);
    }
}
