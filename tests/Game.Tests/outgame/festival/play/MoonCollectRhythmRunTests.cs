/*
 * Checks the rules of a song without sound, picture or recovery time: Attack judges a blow at a
 * given second, and Advance moves the song on and lets foes through that nobody struck. Each test
 * builds a small chart, turns it into a run and calls both in order of time. Hearts are counted in
 * halves, and a run starts with 6 unless told otherwise. Kills, combo, score and note states are
 * read back from the run.
 */
using Xunit;
using static MoonCollectDirection;
using static MoonCollectJudgement;

/// <summary>Beat 8 is the fourth second: two beats a second.</summary>
public sealed class MoonCollectRhythmRunTests
{
    /// <summary>
    /// The offsets sit just inside or just outside a window, as an exact edge could fall to either
    /// side in floating point. A blow near a foe but outside its window breaks the combo, one with
    /// nobody near doesn't. No blow costs a heart by itself.
    /// </summary>
    [Theory]
    [InlineData("8 Up", Up, 4 + Songs.Perfect - 1e-9, Perfect, 1, false)]
    [InlineData("8 Up", Up, 4 - Songs.Perfect - 0.001, Good, 1, false)]
    [InlineData("8 Up", Up, 4 + Songs.Good - 1e-9, Good, 1, false)]
    [InlineData("8 Up", Up, 4 - Songs.Good - 0.001, Empty, 0, true)]
    [InlineData("8 Up", Left, 4, WrongDirection, 0, true)]
    // Nobody is near yet.
    [InlineData("8 Up", Up, 3.4, None, 0, false)]
    public void A_strike_is_judged_by_lane_and_moment(
        string note,
        MoonCollectDirection lane,
        double time,
        MoonCollectJudgement expected,
        int kills,
        bool isBroken
    )
    {
        MoonCollectRhythmRun run = Songs.Chart(note).Run();
        Assert.Equal(expected, run.Attack(lane, time));
        Assert.Equal((kills, isBroken, 6), (run.Kills, run.ComboBroken, run.HalfHearts));
    }

    [Fact]
    public void A_foe_spoiled_by_the_wrong_lane_can_only_hit()
    {
        MoonCollectRhythmRun run = Songs.Chart("8 Up").Run();
        // The wrong lane uses up the foe's chance, so the right lane at its exact moment finds
        // nothing. The foe still walks on and takes half a heart at 4.5, half a second after its
        // moment.
        run.Attack(Left, 3.9);
        Assert.Equal(Empty, run.Attack(Up, 4));
        run.Advance(4.49);
        Assert.Equal(6, run.HalfHearts);
        run.Advance(4.5);
        Assert.Equal((5, MoonCollectNoteState.Miss, Miss), (run.HalfHearts, run.States[0], run.LastJudgement));
    }

    [Fact]
    public void Of_two_on_one_lane_the_nearer_to_its_moment_is_struck()
    {
        MoonCollectRhythmRun run = Songs.Chart("8 Up", "9 Up").Run(goodSeconds: 0.4);
        // The wide window reaches both notes: 4.3 is 0.3 s from the first and 0.2 s from the
        // second. The first stays open.
        Assert.Equal(Good, run.Attack(Up, 4.3));
        Assert.Equal((1, MoonCollectNoteState.Active), (run.LastResolvedNote, run.States[0]));
    }

    /// <summary>
    /// The second blow is due half a beat after the note, at 4.25. The worse of the two counts: a
    /// first blow at 4.1 makes the whole Good though the second is exact.
    /// </summary>
    [Theory]
    [InlineData(4, 4.25, Perfect)]
    [InlineData(4.1, 4.25, Good)]
    [InlineData(4, 4.4, Good)]
    // The same instant is one blow, and a second one too early hits nothing.
    [InlineData(4, 4, Empty)]
    [InlineData(4, 4.06, Empty)]
    public void A_skeleton_needs_two_blows(double first, double second, MoonCollectJudgement expected)
    {
        MoonCollectRhythmRun run = Songs.Chart("8 Up double").WithRoles().Run();
        int broken = -1;
        run.GuardBroken += note => broken = note;
        Assert.Equal(Guarded, run.Attack(Up, first));
        Assert.Equal((0, 0), (broken, run.Kills));
        Assert.Equal(expected, run.Attack(Up, second));
        Assert.Equal(expected == Empty, run.ComboBroken);
    }

    /// <summary>
    /// Either side may begin. After 0.05 s the second side still counts, after 0.12 s it doesn't,
    /// and the same side again is no answer. An unfinished pair costs half a heart like any other
    /// foe let through.
    /// </summary>
    [Theory]
    [InlineData(Down, 4.05, Up, 4.1, Good, 6)]
    [InlineData(Down, 4, Up, 4.12, Empty, 5)]
    [InlineData(Down, 4, Down, 4.05, None, 5)]
    public void A_pair_is_struck_from_both_sides_within_a_tenth_of_a_second(
        MoonCollectDirection firstLane,
        double first,
        MoonCollectDirection secondLane,
        double second,
        MoonCollectJudgement expected,
        int halfHearts
    )
    {
        MoonCollectRhythmRun run = Songs.Chart("8 Up").WithRoles(pair: 0).Run();
        Assert.Equal(Paired, run.Attack(firstLane, first));
        Assert.Equal(expected, run.Attack(secondLane, second));
        run.Advance(5);
        Assert.Equal(halfHearts, run.HalfHearts);
    }

    [Fact]
    public void Hearts_heal_whoever_lets_them_come_and_nobody_who_strikes_them()
    {
        // A third and two thirds of 40 s lie nearest to beats 27 and 53.
        MoonCollectRhythmChart chart = Songs.Chart("8 Left", "27 Up", "40 Left", "53 Down");
        MoonCollectRhythmRun run = chart.Run(recoveryHeart: true);
        // In seconds the marks are 13.33 and 26.67, that is beats 26.7 and 53.3. The notes there
        // become hearts and no longer count as monsters.
        Assert.Equal([1, 3], run.RecoveryNoteIndices);
        run.Advance(4.5);
        Assert.Equal(5, run.HalfHearts);
        // Another lane costs nothing while one comes near.
        Assert.Equal(None, run.Attack(Left, 13.5));
        // The heart was due at 13.5 and is taken by letting it come, which gives back the half
        // lost to the first foe.
        run.Advance(14);
        Assert.Equal((6, 1, Recover), (run.HalfHearts, run.LastRecoveredHalfHearts, run.LastJudgement));
        // Striking the second heart at 26.3 forfeits it: nothing is healed, and the number
        // collected stays at 1.
        Assert.Equal(RecoveryPassed, run.Attack(Down, 26.3));
        Assert.Equal((1, 0, 2), (run.RecoveryCollected, run.LastRecoveredHalfHearts, run.MonsterCount));
    }

    [Fact]
    public void A_run_is_lost_with_the_last_heart()
    {
        MoonCollectRhythmRun run = Songs.Chart("8 Up", "9 Left", "10 Down").Run(halfHearts: 2);
        run.Advance(20);
        Assert.True(run.Failed);
        Assert.False(run.Completed);
        // The first two foes take both halves at 4.5 and 5. The run stops there, so the long
        // Advance doesn't touch the third.
        Assert.Equal(MoonCollectNoteState.Pending, run.States[2]);
        Assert.Equal(None, run.Attack(Down, 20));
    }

    [Fact]
    public void Practice_costs_no_hearts_and_lasts_to_the_end_of_the_song()
    {
        MoonCollectRhythmRun run = Songs.Chart("8 Up", "9 Left", "10 Down").Run(halfHearts: 2, practice: true);
        run.Advance(40);
        Assert.Equal(2, run.HalfHearts);
        Assert.True(run.Completed);
        Assert.False(run.FullCombo);
    }

    [Fact]
    public void A_run_is_won_at_the_end_of_the_song()
    {
        MoonCollectRhythmRun run = Songs.Chart("8 Up", "9 Left", "10 Down").Run();
        Assert.Equal(Perfect, run.Attack(Up, 4));
        Assert.Equal(Perfect, run.Attack(Left, 4.5));
        Assert.Equal(Good, run.Attack(Down, 5.1));
        // With every foe struck the run still isn't over; it ends with the song at second 40.
        run.Advance(39.9);
        Assert.False(run.Finished);
        run.Advance(40);
        Assert.True(run.FullCombo);
        // A Perfect is worth 100 and a Good 70. The combo adds nothing here.
        Assert.Equal(100 + 100 + 70, run.Score);
        Assert.Equal(3, run.MaxCombo);
    }

    [Fact]
    public void Nothing_is_struck_while_the_music_fades()
    {
        MoonCollectRhythmChart chart = Songs.Chart("36 Up");
        chart.playbackEndSeconds = 20;
        MoonCollectRhythmRun run = chart.Run();
        // Beat 36 is second 18, the foe's exact moment, but the song ends at 20 and its fade has
        // begun. The blow is ignored, so the combo survives.
        Assert.Equal(None, run.Attack(Up, 18));
        Assert.Equal((0, false), (run.Kills, run.ComboBroken));
    }

    [Fact]
    public void Wrong_hearts_and_windows_are_refused()
    {
        foreach (
            (int hearts, double good, double perfect) in new[] { (0, 0.2, 0.1), (2, 0.1, 0.2), (2, 0, 0), (2, 0.2, -1) }
        )
            Assert.Contains(
                "설정 오류",
                Assert
                    .Throws<ArgumentException>(() =>
                        new MoonCollectRhythmRun(Songs.Chart("8 Up"), hearts, good, perfect, false, false, 1)
                    )
                    .Message
            );
    }
}
