/*
 * Checks how foes are chosen, paired and drawn: which kind a note gets at a given time, which
 * notes become pairs, how far a foe has hopped, and which clip a skeleton shows. The choice and
 * hop tests call static functions with plain numbers. The pairing tests build a chart first,
 * because ConfigureOppositeHits writes its result into the chart's notes. The skeleton test starts
 * a game, since it needs the loaded settings and a figure to pose.
 */
using Engine;
using Xunit;
using static MoonCollectDirection;

public sealed class MoonCollectFoeTests
{
    [Fact]
    public void Kinds_of_foes_take_turns_once_the_song_has_reached_their_time()
    {
        MoonCollectEnemyVisual first = new(),
            late = new() { firstSpawnSeconds = 30 };
        Assert.All(Enumerable.Range(0, 4), note => Assert.Same(first, Of(note, 29.9)));
        // From second 30 on both kinds are open and the note's index picks by turns: 0 and 2 get
        // the first, 1 and 3 the late one. Before that the late kind takes no turn.
        Assert.Equal([first, late, first, late], Enumerable.Range(0, 4).Select(note => Of(note, 30)));
        Assert.Contains("선택 실패", Assert.Throws<InvalidOperationException>(() => Of(-1, 0)).Message);
        Assert.Contains(
            "시작 시점에",
            Assert.Throws<InvalidOperationException>(() => MoonCollectEnemyVisual.SelectForSpawn([late], 0, 0)).Message
        );

        MoonCollectEnemyVisual Of(int note, double seconds) =>
            MoonCollectEnemyVisual.SelectForSpawn([first, late], note, seconds);
    }

    /// <summary>
    /// The expected count is seven tenths of the candidates with a fraction going up: 5 give 3.5
    /// and so 4, 45 give 31.5 and so 32, 1 gives 0.7 and so 1.
    /// </summary>
    [Theory]
    [InlineData(10, 7)]
    [InlineData(5, 4)]
    [InlineData(45, 32)]
    [InlineData(1, 1)]
    public void Seven_of_ten_foes_that_could_come_in_pairs_do(int candidates, int pairs)
    {
        // Every third note may be one; a heart and a skeleton may not.
        MoonCollectRhythmChart chart = Songs
            .Chart([.. Enumerable.Range(0, candidates * 3).Select(i => $"{8 + i * 2} {(i % 2 == 0 ? Up : Left)}")])
            .WithRoles();
        chart.playbackEndSeconds = 0.1f; // Both hearts are among the first notes, which are no candidates.
        Configure(chart, level: 3);
        Assert.Equal(pairs, chart.notes.Count(note => note.oppositeHit));
        Configure(chart, level: 2);
        Assert.DoesNotContain(chart.notes, note => note.oppositeHit);

        static void Configure(MoonCollectRhythmChart chart, int level) =>
            MoonCollectEnemyVisual.ConfigureOppositeHits(chart, [new(), new(), new() { oppositeHit = true }], level);
    }

    [Fact]
    public void No_foe_comes_from_a_side_that_is_taken()
    {
        // On the other lane somebody lands half a beat later, or hops just behind.
        MoonCollectRhythmChart chart = Songs
            .Chart("8 Up", "8.5 Down", "20 Left", "20.2 Up", "40 Up", "50 Up")
            .WithRoles();
        chart.playbackEndSeconds = 40;
        MoonCollectEnemyVisual.ConfigureOppositeHits(chart, [new() { oppositeHit = true }], level: 3);
        // The one kind on offer allows pairs at this level, so it is the neighbours that keep
        // these notes single. The directions must survive the refusal too.
        Assert.Equal([false, false, false, false], chart.notes[..4].Select(note => note.oppositeHit));
        Assert.Equal([Up, Down, Left, Up], chart.notes[..4].Select(note => note.direction));
    }

    [Theory]
    [InlineData(3.9f, 4, 0)]
    [InlineData(3.5f, 3.4444f, 0.375f)]
    [InlineData(3.01f, 3.0001f, 0.9875f)]
    public void A_foe_rests_and_then_jumps(float evenly, float shown, float phase)
    {
        // The phases fit a rest of one fifth of each cell: at 3.5 half the cell has gone by, and
        // (0.5 - 0.2) / 0.8 is 0.375. At 3.9 the foe still rests, so a whole 4 cells remain.
        Assert.Equal(shown, MoonCollectGridHop.RemainingCells(evenly, 8, MoonCollectGridHop.GroundedFraction), 0.0005f);
        Assert.Equal(phase, MoonCollectGridHop.JumpPhase(evenly, 8, MoonCollectGridHop.GroundedFraction), 0.0001f);
        Assert.Equal(0, MoonCollectGridHop.Height(0));
        Assert.Equal(0.3f, MoonCollectGridHop.Height(0.5f));
        Assert.Equal(0, MoonCollectGridHop.Height(1));
    }

    [Fact]
    public void A_skeleton_shows_its_shield_for_a_moment()
    {
        using var driver = GameDriver.Start();
        MoonCollectSkeletonVisual skeleton = driver.Content.Get<MoonCollectSettings>("moon-collect").skeleton;
        Figure body = skeleton.visual.prefab.Copy().GetInChildren<Figure>();
        Assert.Equal((skeleton.move[0], 0.5f), Shown(Up, 0.5f, -1, 0.5));
        // An age below zero means the guard still holds. From the blow on, the guard clip is
        // stretched over 0.22 s or half a beat, whichever is shorter: 0.11 / 0.22 is 0.5, and 0.12
        // / 0.15 is 0.8. At the full half beat the broken walk takes over.
        Assert.Equal((skeleton.guard[1], 0.5f), Shown(Down, 0.1f, 0.11, 0.5));
        Assert.Equal((skeleton.guard[2], 0.8f), Shown(Left, 0.1f, 0.12, 0.15));
        Assert.Equal((skeleton.brokenMove[2], 1), Shown(Right, 2, 0.15, 0.15));

        (string?, float) Shown(MoonCollectDirection lane, float hop, double age, double halfBeat)
        {
            skeleton.Sample(body, lane, hop, age, halfBeat);
            FigurePose pose = body.HeldPose.Value;
            return (pose.Clip?.Name, MathF.Round(pose.Time / pose.Clip.Length, 3));
        }
    }
}
