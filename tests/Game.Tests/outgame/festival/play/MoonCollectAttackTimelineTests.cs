/*
 * Checks the layer between the player's presses and the rhythm run: it sorts presses by their own
 * time, holds back those that come during recovery, and passes the rest on as blows. Begin makes a
 * run and a timeline with a given recovery time and writes each Attacked event into _told. Tests
 * then feed presses through Enqueue and Update, or through PressNow, which returns the judgement
 * directly.
 */
using Xunit;
using static MoonCollectDirection;
using static MoonCollectJudgement;

public sealed class MoonCollectAttackTimelineTests
{
    /// <summary>
    /// Holds one line per blow: lane, time of the press, time the blow was carried out, judgement.
    /// Begin empties it, so a second Begin in one test starts afresh.
    /// </summary>
    readonly List<string> _told = [];

    [Fact]
    public void Presses_told_late_and_out_of_order_count_at_their_own_time()
    {
        (MoonCollectRhythmRun run, MoonCollectAttackTimeline timeline) = Begin(Songs.Chart("8 Up", "9 Left"), 0.3);
        timeline.Update(4);
        // The run is kept a little behind the clock, which leaves room for the press at 3.99 that
        // is told after this update.
        Assert.Equal(4 - MoonCollectAttackTimeline.DeliveryGraceSeconds, run.SongTime);
        timeline.Enqueue(Left, 4.5);
        timeline.Enqueue(Up, 3.99);
        timeline.Update(4.51);
        Assert.Equal(["Up 3.99 3.99 Perfect", "Left 4.5 4.5 Perfect"], _told);
        timeline.Enqueue(Left, 4.4);
        timeline.Enqueue(Left, double.NaN);
        timeline.Update(4.6);
        // Neither the press behind the song nor the one without a time becomes a blow, and just
        // one of them is counted as late.
        Assert.Equal((2, 1), (_told.Count, timeline.RejectedLateInputs));
    }

    [Theory]
    [InlineData(0.05, Buffered)]
    [InlineData(0.07, Recovering)]
    public void A_press_just_before_the_hero_is_ready_waits(double before, MoonCollectJudgement expected)
    {
        (MoonCollectRhythmRun run, MoonCollectAttackTimeline timeline) = Begin(Songs.Chart("8 Up", "9 Left"), 0.5);
        // This blow keeps the hero busy until 4.5. A press 0.05 s before that is kept, one 0.07 s
        // before it is refused and leaves no blow.
        timeline.PressNow(Up, 4);
        Assert.Equal(expected, timeline.PressNow(Left, 4.5 - before));
        // The song waits with it.
        timeline.Update(4.49);
        if (expected == Buffered)
            Assert.Equal(4.45, run.SongTime, 1e-9);
        timeline.Update(4.6);
        Assert.Equal(expected == Buffered ? ["Up 4 4 Perfect", "Left 4.45 4.5 Perfect"] : ["Up 4 4 Perfect"], _told);
    }

    [Fact]
    public void Of_two_presses_that_wait_the_newer_counts_unless_they_strike_a_pair()
    {
        (_, MoonCollectAttackTimeline timeline) = Begin(Songs.Chart("8 Up", "9 Left"), 0.5);
        timeline.PressNow(Up, 4);
        timeline.PressNow(Down, 4.45);
        timeline.PressNow(Left, 4.47);
        timeline.Update(4.5);
        Assert.Equal("Left 4.47 4.5 Perfect", _told[^1]);

        (_, timeline) = Begin(Songs.Chart("8 Up", "9 Left").WithRoles(pair: 1), 0.5);
        timeline.PressNow(Up, 4);
        timeline.PressNow(Left, 4.45);
        timeline.PressNow(Right, 4.47);
        timeline.Update(4.5);
        // Left and Right are the two sides of note 1, so the second press doesn't replace the
        // first. Both are carried out at 4.5.
        Assert.Equal(["Left 4.45 4.5 Paired", "Right 4.47 4.5 Perfect"], _told[^2..]);
    }

    [Fact]
    public void Second_blows_and_second_sides_need_not_wait()
    {
        (_, MoonCollectAttackTimeline timeline) = Begin(
            Songs.Chart("8 Up double", "10 Left", "11 Down").WithRoles(pair: 1),
            0.42
        );
        // The gaps of 0.25 s and 0.02 s are shorter than the 0.42 s of recovery, yet they pass as
        // they finish a skeleton and a pair.
        foreach (
            (MoonCollectDirection lane, double time) in new[]
            {
                (Up, 4),
                (Up, 4.25),
                (Left, 5),
                (Right, 5.02),
                (Down, 5.5),
            }
        )
            timeline.PressNow(lane, time);
        Assert.Equal(
            [
                "Up 4 4 Guarded",
                "Up 4.25 4.25 Perfect",
                "Left 5 5 Paired",
                "Right 5.02 5.02 Perfect",
                "Down 5.5 5.5 Perfect",
            ],
            _told
        );
        // Half a beat after the skeleton has fallen the hero is ready again.
        (_, timeline) = Begin(Songs.Chart("8 Up double", "9 Left").WithRoles(), 0.42);
        timeline.PressNow(Up, 4);
        timeline.PressNow(Up, 4.25);
        // Counted from the blow at 4.25, the full recovery would last until 4.67 and refuse this
        // press.
        Assert.Equal(Perfect, timeline.PressNow(Left, 4.5));
    }

    [Fact]
    public void A_blow_into_the_air_takes_its_time_too()
    {
        (_, MoonCollectAttackTimeline timeline) = Begin(Songs.Chart("8 Up"), 0.42);
        Assert.Equal((None, Recovering), (timeline.PressNow(Left, 2), timeline.PressNow(Up, 2.1)));
        // A press before the song's start isn't announced: the one line told is the blow into the
        // air at 2.
        Assert.Equal((None, 1), (timeline.PressNow(Up, -0.1), _told.Count));
    }

    [Fact]
    public void Whoever_hears_of_a_blow_may_forget_all_other_presses()
    {
        (_, MoonCollectAttackTimeline timeline) = Begin(Songs.Chart("8 Up", "9 Left"), 0.3);
        // The handler clears the queue while Update is still working through it. Without that, a
        // press from 4.3 on would become a second blow.
        timeline.Attacked += (_, _, _, _) => timeline.ClearInput();
        for (int i = 0; i < 70; i++)
            timeline.Enqueue(Up, 4 + i * 0.01);
        timeline.Update(5);
        Assert.Equal(["Up 4 4 Perfect"], _told);
        timeline.Enqueue(Left, 5.1);
        timeline.Update(5.2);
        Assert.Equal(2, _told.Count);
    }

    (MoonCollectRhythmRun, MoonCollectAttackTimeline) Begin(MoonCollectRhythmChart chart, double interval)
    {
        MoonCollectRhythmRun run = chart.Run();
        var timeline = new MoonCollectAttackTimeline(run, interval);
        _told.Clear();
        timeline.Attacked += (lane, input, execution, judgement) =>
            _told.Add(string.Create(null, $"{lane} {input:0.##} {execution:0.##} {judgement}"));
        return (run, timeline);
    }
}
