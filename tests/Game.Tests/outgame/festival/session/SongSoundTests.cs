/*
 * Runs songs with a mixer whose samples the tests draw themselves, and judges the session mainly
 * by those samples. For a step of the game, as many frames are taken as the step lasts, so sound
 * and game keep the same pace; one test breaks that pace on purpose. KnockingSong builds a song
 * whose music can be told from the metronome by its side, and StartsOf turns heard samples into
 * the frames where sounds begin.
 */
using Audio.BGM;
using Engine;
using Microsoft.Extensions.Time.Testing;
using Xunit;

/// <summary>Listens to what comes out of the mixer during a song.</summary>
public sealed class SongSoundTests
{
    /// <summary>
    /// Frames of sound that belong to one step. A frame is a left and a right sample, hence the
    /// doubled buffers.
    /// </summary>
    const int StepFrames = SoundMixer.Rate / Clock.StepsPerSecond;

    /// <summary>
    /// The music here is a knock on each beat, on the left alone. Clicks are heard on both sides, so the right one has
    /// nothing but them.
    /// </summary>
    [Fact]
    public void Clicks_fall_on_the_beats_of_the_music_also_after_breaks()
    {
        var mixer = new SoundMixer();
        using var driver = GameDriver.Start(sound: mixer);
        // The game's own music would fill the silences by which StartsOf tells one sound from the
        // next.
        Bgm.Raise(BgmEvent.StopBgm);
        using var session = new MoonCollectSession(KnockingSong()) { PracticeMode = true };
        var samples = new float[StepFrames * 2];
        var heard = new List<float>();
        session.StartPlay();
        for (int step = 0; step < 34 * Clock.StepsPerSecond; step++)
        {
            // Three breaks: 0.5 to 1 s, 8.1 to 11 s and 17.05 to 17.3 s. Comparing doubles exactly
            // works here because a quotient of whole numbers rounds to the same double as the
            // literal, as long as the moment falls on a whole step.
            if (step / (double)Clock.StepsPerSecond is 0.5 or 1 or 8.1 or 11 or 17.05 or 17.3)
                session.TogglePlayPause();
            driver.Step();
            session.UpdateView();
            mixer.Fill(samples);
            heard.AddRange(samples);
        }

        List<int> music = StartsOf(heard, 0),
            clicks = StartsOf(heard, 1);
        // With no clicks at all the loop below would pass without checking anything.
        Assert.True(clicks.Count > 40);
        foreach (int click in clicks)
            Assert.True(
                music.Exists(beat => Math.Abs(beat - click) < SoundMixer.Rate * 0.002),
                $"The click at {click / (double)SoundMixer.Rate} s is on no beat."
            );
        Assert.True(music.Count >= clicks.Count);
    }

    [Fact]
    public void The_music_of_the_game_waits_unheard_and_comes_back()
    {
        var mixer = new SoundMixer();
        using var driver = GameDriver.Start(sound: mixer);
        Bgm.Raise(BgmEvent.EnterCamp);
        WaitForMusic();
        using (var session = MoonFesModeManager.RequireInstance().CreateSession())
        {
            // A second for the music to die away, however loud it still is. After that the samples
            // have to be exactly zero.
            Loudest(1);
            Assert.Equal(0, Loudest(1));
            // Entering a room asks for other music, which has to stay unheard as well until the
            // session is disposed of.
            Bgm.Raise(BgmEvent.EnterRoom, new(RoomType.CombatNoSecret, StageType.Prison));
            Assert.Equal(0, Loudest(2));
        }
        WaitForMusic();

        // The music is unpacked on another thread.
        void WaitForMusic()
        {
            // Each try plays half a second of the game and then sleeps 10 ms of real time, so the
            // other thread gets at least 5 s before the test gives up.
            for (int tries = 0; Loudest(0.5) < 0.02f; tries++)
            {
                Assert.True(tries < 500, "There is no music.");
                Thread.Sleep(10);
            }
        }

        // The largest sample of either side, whatever its sign, while the game runs on for that
        // time.
        float Loudest(double seconds)
        {
            float loudest = 0;
            var samples = new float[StepFrames * 2];
            for (int steps = (int)(seconds * Clock.StepsPerSecond); steps > 0; steps--)
            {
                driver.Step();
                mixer.Fill(samples);
                foreach (float sample in samples)
                    loudest = Math.Max(loudest, Math.Abs(sample));
            }
            return loudest;
        }
    }

    /// <summary>A device that skips sound has lost the song. One that falls silent for a while just goes on.</summary>
    [Theory]
    [InlineData(0.5, 0, true)]
    [InlineData(0, 2, false)]
    public void Only_a_torn_sound_ends_a_play(double skippedSeconds, double silentSeconds, bool isTorn)
    {
        // The mixer is given this clock, and Step sets it by the game's time, so the outcome
        // doesn't hang on how fast the test runs.
        var time = new FakeTimeProvider(DateTimeOffset.MinValue);
        var mixer = new SoundMixer(time, isSilent: true);
        using var driver = GameDriver.Start(sound: mixer);
        using var session = MoonFesModeManager.RequireInstance().CreateSession();
        session.StartPlay();
        Play(4);
        double before = session.PlayTime;
        // Takes half a second of sound at once without a step, so the device has run ahead of the
        // game.
        if (skippedSeconds > 0)
            mixer.Fill(new float[(int)(skippedSeconds * SoundMixer.Rate) * 2]);
        // In the second case the game goes on for 2 s while nothing is taken from the mixer.
        for (int steps = (int)(silentSeconds * Clock.StepsPerSecond); steps > 0; steps--)
            Step();
        Play(0.5);
        Assert.Equal((isTorn, isTorn), (session.AudioRestartRequired, session.PlayPaused));
        // The last Play adds about 0.5 s at most. Had the 2 s of silence counted, the time would
        // be near before + 2.5.
        Assert.InRange(session.PlayTime, before - 0.02, before + 0.7);
        // After a tear the toggle starts the song again, which leaves neither flag set. In an
        // untorn song it is a plain pause, so the pair is (false, true).
        session.TogglePlayPause();
        Assert.Equal((false, !isTorn), (session.AudioRestartRequired, session.PlayPaused));

        void Play(double seconds)
        {
            for (int steps = (int)(seconds * Clock.StepsPerSecond); steps > 0; steps--)
            {
                Step();
                mixer.Fill(new float[StepFrames * 2]);
            }
        }

        void Step()
        {
            driver.Step();
            time.SetUtcNow(time.Start.AddSeconds(driver.Game.Clock.RealTime));
            session.UpdateView();
        }
    }

    static MoonCollectSettings KnockingSong()
    {
        MoonCollectRhythmChart chart = GameDriver.SharedContent.Get<MoonCollectRhythmChart>("prison-1");
        // A minute of music in pairs of samples. The loop writes to even places alone, so the
        // right side stays zero.
        var knocks = new float[SoundMixer.Rate * 60 * 2];
        foreach (float beat in chart.beatTimes)
            for (int i = 0; i < 400 && (int)(beat * SoundMixer.Rate) + i < SoundMixer.Rate * 60; i++)
                knocks[((int)Math.Round(beat * SoundMixer.Rate) + i) * 2] = 0.5f * MathF.Sin(i * 0.3f);
        SoundClip song = SoundClip.FromSamples("knocks", knocks, channels: 2);
        // The beats kept end before 58 s, inside the 60 s of music, so each of them has its whole
        // knock.
        var plain = new MoonCollectRhythmChart
        {
            song = song,
            beatTimes = [.. chart.beatTimes.Where(beat => beat < 58)],
            notes = [.. chart.notes.Where(note => note.hitBeat < 90)],
        };
        return SongVisit.Settings(settings =>
        {
            settings.songs =
            [
                new()
                {
                    songId = "knocks",
                    title = "knocks",
                    theme = StageType.Prison,
                    difficulties =
                    [
                        new()
                        {
                            level = 1,
                            title = "one",
                            chart = plain,
                        },
                    ],
                },
            ];
            // The clicks are to be heard at full volume, and the cue is muted because StartsOf
            // would take it for a click.
            settings.metronomeVolume = 1;
            settings.landingCueVolume = 0;
        });
    }

    /// <summary>
    /// Each sound after a tenth of a second of silence. Of the left one only what the right one hasn't.
    /// </summary>
    static List<int> StartsOf(List<float> heard, int side)
    {
        var starts = new List<int>();
        // Begins as if after a second of silence, so that a sound in the very first frame counts.
        int silent = SoundMixer.Rate;
        for (int frame = 0; frame < heard.Count / 2; frame++)
        {
            // A click is equal on both sides, so left minus right leaves the music: a knock of 0.5
            // under a click of 0.3 gives 0.8 - 0.3 = 0.5.
            if (Math.Abs(heard[frame * 2 + side] - (side == 0 ? heard[frame * 2 + 1] : 0)) < 0.01f)
                silent++;
            else
            {
                // The wave of a knock passes through zero, but that makes far less than a tenth of
                // a second of silence, so one knock gives one start.
                if (silent > SoundMixer.Rate / 10)
                    starts.Add(frame);
                silent = 0;
            }
        }
        return starts;
    }
}
