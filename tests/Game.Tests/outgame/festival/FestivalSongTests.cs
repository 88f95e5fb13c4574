/*
 * Plays the shipped charts through the real judging code with a simulated player, so a change to a
 * chart, the timing windows or the attack timeline shows up as a missed foe. Most tests start a
 * GameDriver, take the settings, let CreateRun build a run for one song and level, and hand it to
 * a SongPlayer that works out its presses beforehand and feeds them in as song time advances. The
 * driver must be started first, since settings, sounds and mixer come from the game it sets up.
 * Other tests look at the chart data alone: rising difficulty, beat tables that match the tempo,
 * and steps that allocate nothing.
 */
using Engine;
using Xunit;

/// <summary>The songs as they are played, all of them.</summary>
public sealed class FestivalSongTests
{
    /// <summary>
    /// Step sizes of 7 ms and 33 ms stand for fast and slow frames: the judgement must depend on
    /// the time of the press, not on the step in which it is handed over.
    /// </summary>
    [Theory]
    [InlineData(0, 0.007, MoonCollectJudgement.Perfect)]
    [InlineData(0, 0.033, MoonCollectJudgement.Perfect)]
    [InlineData(0.1, 0.007, MoonCollectJudgement.Good)]
    [InlineData(0.1, 0.033, MoonCollectJudgement.Good)]
    public void Whoever_keeps_time_strikes_every_foe_of_every_chart(
        double lateSeconds,
        double stepSeconds,
        MoonCollectJudgement expected
    )
    {
        using var driver = GameDriver.Start();
        MoonCollectSettings settings = MoonFesModeManager.RequireInstance().Settings;
        int charts = 0;
        for (int song = 0; song < settings.songs.Length; song++)
            foreach (MoonCollectDifficulty difficulty in settings.songs[song].difficulties)
            {
                MoonCollectRhythmRun run = settings.CreateRun(song, difficulty.level);
                var others = new List<string>();
                // Recover is let through because SongPlayer never presses for recovery notes, so
                // they resolve with a judgement of their own. Other deviations are gathered, so
                // that the failure message can name each note.
                run.Resolved += (note, judgement) =>
                {
                    if (judgement != expected && judgement != MoonCollectJudgement.Recover)
                        others.Add($"{run.Chart.notes[note]}: {judgement}");
                };
                new SongPlayer(run, difficulty.attackDurationSeconds, () => lateSeconds).PlayToEnd(stepSeconds);
                Assert.True(others.Count == 0, $"{difficulty.chart}: {string.Join(", ", others)}");
                Assert.True(run.FullCombo);
                // Combo counts foes, not strikes: a foe that needs two blows still adds one.
                Assert.Equal(run.MonsterCount, run.MaxCombo);
                Assert.Equal(2, run.RecoveryCollected);
                charts++;
            }
        // Guards against passing on nothing: a song with a level too few would otherwise just be
        // skipped by the loops.
        Assert.Equal(settings.songs.Length * MoonCollectDifficulty.MaxLevel, charts);
    }

    /// <summary>
    /// Late and early by turns, a hand comes a tenth of a second too soon each second time: the hero's own blow must be
    /// over by then.
    /// </summary>
    [Fact]
    public void An_unsteady_hand_misses_nothing()
    {
        using var driver = GameDriver.Start();
        MoonCollectSettings settings = driver.Content.Get<MoonCollectSettings>("moon-collect");
        // Both starting signs are played, so a moment struck early in one run is struck late in
        // the other.
        for (int song = 0; song < settings.songs.Length; song++)
            foreach (MoonCollectDifficulty difficulty in settings.songs[song].difficulties)
            foreach (double first in new[] { 0.05, -0.05 })
            {
                double late = first;
                // The sign flips before the value is returned, so a start of 0.05 gives -0.05
                // first, then 0.05. SongPlayer asks once for each group of presses at the same
                // time, while it is being constructed, so both sides of a pair share one offset.
                var player = new SongPlayer(
                    settings.CreateRun(song, difficulty.level),
                    difficulty.attackDurationSeconds,
                    () => late = -late
                );
                player.PlayToEnd(Clock.StepSeconds);
                Assert.True(
                    player.Run.FullCombo,
                    $"{difficulty.chart}: {player.Run.Kills} of {player.Run.MonsterCount}"
                );
            }
    }

    [Fact]
    public void Higher_levels_bring_more_and_from_the_third_on_skeletons_and_pairs()
    {
        using var driver = GameDriver.Start();
        MoonCollectSettings settings = driver.Content.Get<MoonCollectSettings>("moon-collect");
        for (int song = 0; song < settings.songs.Length; song++)
        {
            // Starts anew for each song, so the first level needs only one strike to pass. The
            // levels must be listed from easy to hard for the comparison to hold.
            int before = 0;
            foreach (MoonCollectDifficulty difficulty in settings.songs[song].difficulties)
            {
                MoonCollectRhythmRun run = settings.CreateRun(song, difficulty.level);
                int strikes = SongPlayer.WantedBy(run).Count();
                // More than a tenth must be added: after a level of 100 strikes, 111 pass and 110
                // do not.
                Assert.True(
                    strikes > before * 1.1,
                    $"{difficulty.chart} wants {strikes} strikes, the one before {before}."
                );
                before = strikes;
                bool hasRoles = difficulty.level >= 3;
                // Equality with the flag works both ways: from level 3 on at least two are needed,
                // below it no more than one is allowed.
                Assert.Equal(hasRoles, run.DoubleHitCount > 1);
                Assert.Equal(hasRoles, run.Chart.notes.Count(note => note.oppositeHit) > 1);
                Assert.Equal(difficulty.level == 2, run.Chart.notes.Any(note => note.fastApproach));
                // No foe may be due once the closing fade has begun.
                Assert.DoesNotContain(run.Chart.notes, note =>
                    run.Chart.TimeAtBeat(note.hitBeat)
                    >= run.Chart.PlaybackDuration - MoonCollectRhythmChart.EndingFadeSeconds
                );
            }
        }
    }

    [Fact]
    public void Charts_have_the_beats_of_their_songs()
    {
        using var driver = GameDriver.Start();
        foreach (MoonCollectRhythmChart chart in driver.Content.All<MoonCollectRhythmChart>())
        {
            // The tempo in the sound book is the reference and the first beat lies at zero: at 120
            // beats a minute, beat 3 must stand at 1.5 s.
            double tempo = Game.Of<SoundBook>().EntryOf(chart.song.Name).GetProperty("tempo").GetDouble();
            for (int beat = 0; beat < chart.beatTimes.Length; beat++)
                Assert.Equal(beat * 60 / tempo, chart.beatTimes[beat], 0.0001);
        }
    }

    [Fact]
    public void A_step_of_a_song_makes_no_garbage()
    {
        using var driver = GameDriver.Start();
        MoonCollectSettings settings = driver.Content.Get<MoonCollectSettings>("moon-collect");
        // The last song at the highest level, struck exactly on time.
        var player = new SongPlayer(
            settings.CreateRun(settings.songs.Length - 1, MoonCollectDifficulty.MaxLevel),
            attackSeconds: 0.22,
            () => 0
        );
        var mixer = Game.Of<SoundMixer>();
        // One click for each note, recovery notes included, as the times come from all States.
        var clicks = new MoonCollectCueTrack(
            [.. Enumerable.Range(0, 4).Select(_ => new SoundSource(mixer, SoundGroup.Effects))],
            MoonCollectTones.Landing(),
            [.. Enumerable.Range(0, player.Run.States.Length).Select(note => (float)player.Run.HitTime(note))]
        );
        // Play captures and advances time, so its second call goes on at 20 s instead of starting
        // over. The mixer has a clock of its own, and start turns it into song time.
        double time = 0,
            start = mixer.Time;
        // These twenty seconds stay outside the measurement, so what is set up once at the
        // beginning does not count as garbage of a step.
        Play(seconds: 20);
        Assert.Equal(0, Garbage.Of(() => Play(seconds: 4)));
        // Shows that blows were landing while the measurement ran; an idle run could pass the
        // check above without proving anything.
        Assert.True(player.Run.Combo > 50);

        void Play(double seconds)
        {
            for (double end = time + seconds; time < end; time += Clock.StepSeconds)
            {
                player.StepTo(time);
                clicks.Update(mixer.Time - start, start, enabled: true, 0.7f, muted: false);
                mixer.Step(Clock.StepSeconds);
            }
        }
    }
}
