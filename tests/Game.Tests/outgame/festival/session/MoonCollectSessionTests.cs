/*
 * Plays whole songs through the session, with game, audio clock and keyboard input running.
 * SongVisit owns the game and the session, lets time pass and sends presses, and SongPlayer works
 * out which presses a run wants. A test makes its choices first, then starts the play, prepares
 * the presses and waits for a state. Offsets and choices come before StartPlay, since a running
 * play refuses a new offset and a change of song ends it.
 */
using Engine;
using Xunit;

public sealed class MoonCollectSessionTests
{
    /// <summary>Whoever hears late presses late too, and his offset makes up for it.</summary>
    [Theory]
    [InlineData(0, 5, 0, 0, true)]
    [InlineData(1, 3, 60, 0.06, true)]
    [InlineData(2, 1, -100, -0.1, true)]
    [InlineData(2, 1, 0, 0.1, false)]
    public void A_song_is_played_to_its_last_sound(
        int song,
        int level,
        int offsetMs,
        double lateSeconds,
        bool isPerfect
    )
    {
        using var visit = new SongVisit();
        visit.Session.SetTimingOffset(offsetMs);
        visit.Session.SelectSong(song);
        visit.Session.SelectDifficulty(level);
        visit.Session.StartPlay();
        // With an offset of 60 ms, presses 0.06 s late are Perfect throughout. Without one,
        // presses 0.1 s late are all Good, and the combo is still full.
        visit.PressAll(lateSeconds);
        visit.PlayUntil(() => visit.Run.Completed);
        Assert.True(visit.Run.FullCombo);
        int monsters = visit.Run.MonsterCount;
        Assert.Equal(
            isPerfect ? (monsters, 0, 0) : (0, monsters, 0),
            (visit.Session.ResultPerfectCount, visit.Session.ResultGoodCount, visit.Session.ResultMissCount)
        );
        visit.PlayUntil(() => visit.Session.JudgementText == "완주!", mostSeconds: 1);
        Assert.Equal(visit.Run.Chart.PlaybackDuration, visit.Session.AudioTime, 0.11);
        Assert.Equal(visit.Session.Settings.songs[song].theme, visit.Session.Theme);
    }

    [Fact]
    public void A_lost_song_ends_at_once_and_another_can_begin()
    {
        using var visit = new SongVisit();
        visit.Session.StartPlay();
        // Nobody presses, so six foes get through and each takes one of the six half hearts.
        visit.PlayUntil(() => visit.Run.Failed);
        double end = visit.Session.PlayTime;
        visit.Wait(1);
        Assert.Equal((end, 6), (visit.Session.PlayTime, visit.Session.ResultMissCount));
        // Pausing has no effect on a play that has ended, so the session isn't stuck in a pause.
        visit.Session.TogglePlayPause();
        Assert.False(visit.Session.PlayPaused);
        visit.Session.StartPlay();
        Assert.Equal((false, 6), (visit.Run.Finished, visit.Run.HalfHearts));
    }

    [Fact]
    public void A_break_takes_nothing_from_the_song_and_its_presses_do_not_count()
    {
        using var visit = new SongVisit();
        visit.Session.StartPlay();
        visit.Wait(0.4);
        // Before the first sound, and twice within the song.
        foreach (double wait in new[] { 0.5, 7, 3 })
        {
            double before = visit.Session.PlayTime;
            visit.Session.PausePlay();
            visit.Driver.Press(Key.A);
            visit.Wait(wait);
            Assert.Equal(before, visit.Session.PlayTime);
            visit.Driver.Press(Key.D);
            visit.Session.TogglePlayPause();
            // The song doesn't move at once after the break. Of the 1.05 s waited in all, between
            // 0.9 and 1 count as play time.
            visit.Wait(0.05);
            Assert.Equal(before, visit.Session.PlayTime);
            visit.Wait(1);
            Assert.InRange(visit.Session.PlayTime - before, 0.9, 1);
        }
        Assert.False(visit.Run.ComboBroken);
        visit.PressAll();
        visit.PlayUntil(() => visit.Run.Combo > 20);
        // The prepared presses go on, but with input switched off they no longer reach the run. A
        // foe gets through and ends the combo.
        visit.Session.SetPlayInputEnabled(false);
        visit.Wait(4);
        Assert.Equal(0, visit.Run.Combo);
    }

    [Fact]
    public void A_press_that_a_break_swallows_was_not_lost_in_a_blow()
    {
        using var visit = new SongVisit();
        var judged = new List<MoonCollectJudgement>();
        visit.Session.Judged += judged.Add;
        visit.Session.StartPlay();
        visit.PlayUntil(() => visit.Session.PlayTime > 0.2);
        visit.Driver.Press(Key.A);
        // The pause comes before the press has been judged. The press has to vanish with it and
        // not turn up as a blow after the break.
        visit.Session.PausePlay();
        visit.Session.TogglePlayPause();
        visit.Wait(0.5);
        Assert.Empty(judged);
    }

    /// <summary>The last foe comes through just after another one was struck.</summary>
    [Fact]
    public void No_blow_shines_on_after_a_lost_song()
    {
        using var visit = new SongVisit();
        visit.Session.SelectDifficulty(5);
        visit.Session.StartPlay();
        visit.PlayUntil(() => visit.Run.HalfHearts == 1);
        // Relies on the order of the states: those before Hit are still undecided. This is the foe
        // that will take the last half heart.
        int missed = Array.FindIndex(visit.Run.States, state => state < MoonCollectNoteState.Hit);
        foreach (MoonCollectAttackTimeline.Press press in SongPlayer.WantedBy(visit.Run).OrderBy(press => press.time))
            if (press.time > visit.Run.HitTime(missed) + 0.01)
                visit.Press(press.direction, press.time);
        bool hasShone = false;
        visit.PlayUntil(() =>
        {
            // Without having seen the shine during play, its absence at the end would prove
            // nothing.
            hasShone |= !visit.Run.Failed && IsShining();
            return visit.Run.Failed;
        });
        Assert.Equal((true, false), (hasShone, IsShining()));

        bool IsShining() =>
            visit
                .Driver.FindAll<Sprite>()
                .Exists(static sprite =>
                    sprite.Object.Name.StartsWith("HitFrame_", StringComparison.Ordinal) && sprite.tint.A > 0
                );
    }

    /// <summary>
    /// Being 0.083 s late gives 85 ms, a multiple of five. The earlier offset of 30 is replaced and
    /// not added to, and it stays if nothing was measured.
    /// </summary>
    [Theory]
    [InlineData(0.083, 85, true)]
    [InlineData(-0.21, -210, true)]
    [InlineData(null, 30, false)]
    public void Presses_along_a_plain_beat_tell_the_offset(double? lateSeconds, int expectedMs, bool isApplied)
    {
        using var visit = new SongVisit();
        visit.Session.SetTimingOffset(30);
        visit.Session.StartCalibration(4);
        if (lateSeconds is { } late)
            visit.PressAll(late);
        // Presses on another lane aren't measured.
        visit.Driver.Press(Key.W);
        visit.PlayUntil(() => visit.Session.PlayTime > 8.5);
        Assert.Equal("휴식", visit.Session.CalibrationBeatLabel);
        visit.PlayUntil(() => visit.Session.PlayTime > 11.2);
        Assert.Equal("2/4", visit.Session.CalibrationBeatLabel);
        visit.PlayUntil(() => visit.Session.CalibrationFinished);
        Assert.Equal(isApplied, visit.Session.CalibrationApplied);
        Assert.Equal(expectedMs, visit.Session.TimingOffsetMs);
        // Twelve presses are measured. The one on the other lane isn't among them, which is why
        // the case without presses ends with 0.
        Assert.Equal(isApplied ? 12 : 0, visit.Session.CalibrationSamples);
        Assert.Equal(expectedMs, MoonCollectSession.SavedTimingOffsetMs);
        Assert.Contains($"{expectedMs}ms", visit.Session.CalibrationResult);
    }

    /// <summary>
    /// Note that -453 ends at -450 and not at the nearer -455.
    /// </summary>
    [Theory]
    [InlineData(7, 5)]
    [InlineData(12, 10)]
    [InlineData(-453, -450)]
    [InlineData(25, 25)]
    public void An_offset_is_a_multiple_of_five(int wanted, int kept)
    {
        using var visit = new SongVisit();
        Assert.True(visit.Session.SetTimingOffset(wanted));
        Assert.Equal(kept, MoonCollectSession.SavedTimingOffsetMs);
        visit.Session.StartPlay();
        Assert.False(visit.Session.SetTimingOffset(0));
    }

    [Fact]
    public void A_wrong_choice_does_not_end_the_play_that_runs()
    {
        MoonCollectSettings settings = SongVisit.Settings(_ => { });
        using var visit = new SongVisit(settings: settings);
        visit.Session.StartPlay();
        MoonCollectRhythmRun before = visit.Run;
        // The session works with this same settings object, so the change reaches it in the middle
        // of the play. StartPlay must find the fault before it gives up the old run.
        settings.attackSound = null;
        Assert.Throws<InvalidOperationException>(visit.Session.StartPlay);
        Assert.Throws<ArgumentOutOfRangeException>("beats", () => visit.Session.StartCalibration(5));
        Assert.Throws<ArgumentOutOfRangeException>("index", () => visit.Session.SelectSong(settings.songs.Length));
        Assert.Throws<ArgumentException>(() => visit.Session.SetTheme(StageType.Tutorial));
        visit.Session.SelectDifficulty(1);
        Assert.Same(before, visit.Session.PlayRun);
        visit.Session.StepSong(-1);
        // Changing the song does end the play. A step back from the first song leads to the last.
        Assert.Equal((settings.songs.Length - 1, null), (visit.Session.SelectedSongIndex, visit.Session.PlayRun));
    }

    [Fact]
    public void A_song_that_turns_out_to_be_too_short_leaves_no_play_behind()
    {
        MoonCollectSettings settings = SongVisit.Settings(_ => { });
        using var visit = new SongVisit(settings: settings);
        visit.Session.SelectSong(settings.songs.Length - 1);
        visit.Session.StartPlay();
        // Only the last song is swapped: it keeps its difficulties but ends after 3 s, too soon
        // for their notes.
        settings.songs =
        [
            .. settings.songs[..^1],
            new()
            {
                songId = "short",
                title = "short",
                theme = StageType.Gate,
                playbackEndSeconds = 3,
                difficulties = settings.songs[^1].difficulties,
            },
        ];
        Assert.Throws<InvalidOperationException>(visit.Session.StartPlay);
        // Here the old run is gone, unlike after the lacking sound above: the failed start leaves
        // no play at all.
        Assert.Null(visit.Session.PlayRun);
        // One step forth and one back must lead to the theme of the song now in the settings.
        visit.Session.StepTheme(1);
        visit.Session.StepTheme(-1);
        Assert.Equal(StageType.Gate, visit.Session.Theme);
    }

    /// <summary>Skeletons take two blows, pairs one from each side, and hearts must not be struck.</summary>
    [Fact]
    public void Every_blow_is_answered()
    {
        using var visit = new SongVisit();
        visit.Session.SelectDifficulty(4);
        visit.Session.StartPlay();
        var calls = new HashSet<string?>();
        var judged = new HashSet<MoonCollectJudgement>();
        visit.Session.Judged += judgement => judged.Add(judgement);
        int blows = 0;
        visit.Session.FestivalAttack += _ => blows++;
        visit.PressAll();
        visit.PlayUntil(() =>
        {
            calls.Add(visit.Session.Call.Title);
            return visit.Run.Completed;
        });
        Assert.Contains("festival.call.guarded", calls);
        // Guarded and Paired aren't reported through Judged, as these are halves of an answer.
        // Order sorts by the enum's values so that the set can be compared.
        Assert.Equal([MoonCollectJudgement.Perfect, MoonCollectJudgement.Recover], judged.Order());
        // Each wanted press gives one blow, the second blows of skeletons and pairs included.
        Assert.Equal(SongPlayer.WantedBy(visit.Run).Count(), blows);

        visit.Session.StartPlay();
        // Without presses in the second play, two foes bring the hearts from 6 to 4. The texts
        // then belong to the latest miss.
        visit.PlayUntil(() => visit.Run.HalfHearts == 4);
        Assert.Equal("MISS · 하트 반 칸 감소", visit.Session.JudgementText);
        Assert.Equal("festival.call.miss", visit.Session.Call.Title);
    }
}
