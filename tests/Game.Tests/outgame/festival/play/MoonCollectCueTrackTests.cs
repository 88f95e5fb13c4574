/*
 * Plays short clicks through a real mixer and finds in the samples when each one began. Make
 * builds a track with a number of voices and a list of cue times. Play alternates one Update of
 * the track with one step of mixing, Pull mixes without telling the track, and both add to _heard.
 * Starts then reads the whole recording since the test began.
 */
using Engine;
using Xunit;

/// <summary>What really comes out of the mixer, while the test moves the audio clock on by hand.</summary>
public sealed class MoonCollectCueTrackTests : IDisposable
{
    const int StepFrames = SoundMixer.Rate / Clock.StepsPerSecond;
    /// <summary>
    /// Where the song's zero lies on the audio clock: a cue at 0.2 is heard at 0.7.
    /// </summary>
    const double SongStart = 0.5;

    readonly TestLog _log = new();
    readonly SoundMixer _mixer = new();
    readonly Game _game;
    /// <summary>
    /// A level 0.5 from the first sample to the last, a twentieth of a second long, so that a start
    /// shows as a step out of silence.
    /// </summary>
    readonly SoundClip _click = SoundClip.FromSamples("click", [.. Enumerable.Repeat(0.5f, SoundMixer.Rate / 20)]);
    readonly List<float> _heard = [];

    public MoonCollectCueTrackTests()
    {
        _game = new Game(log: _log);
        _game.Add(_mixer);
    }

    [Fact]
    public void Each_cue_begins_exactly_on_its_beat()
    {
        MoonCollectCueTrack track = Make(4, 0, 0.2f, 0.4f, 0.601f);
        Play(track, 1.5);
        Assert.Equal([0.5, 0.7, 0.9, 1.101], Starts());
        Assert.Equal((4, 0), (track.ScheduledCount, track.DroppedLateCount));
    }

    [Fact]
    public void After_a_restart_the_cue_of_that_moment_is_heard_and_a_late_one_never()
    {
        MoonCollectCueTrack track = Make(4, 0.25f, 0.5f, 0.75f);
        Play(track, 1, isOn: false);
        // Exactly half a second into the song.
        Play(track, 0.2);
        Assert.Equal([1], Starts());
        // A picture that took too long.
        Pull(0.2);
        Play(track, 0.3);
        // The track goes back to 0.2 while the song is already at 1.2. All three cues lie behind
        // it and are dropped, not played late.
        track.Reset(0.2);
        Play(track, 0.3);
        Assert.Equal([1, 1.25], Starts());
        Assert.Equal(3, track.DroppedLateCount);
    }

    [Fact]
    public void A_cancelled_cue_is_silent_and_one_that_sounds_plays_on()
    {
        MoonCollectCueTrack track = Make(2, 0.1f, 0.3f);
        Play(track, 0.62);
        track.Cancel(0);
        track.Cancel(1);
        Play(track, 0.5);
        Assert.Equal([0.6], Starts());
        // At 0.62 the first click has sounded for 0.02 s. Nearly its full length must be heard, so
        // Cancel didn't cut it off.
        Assert.InRange(_heard.Count(sample => sample > 0.2f), SoundMixer.Rate / 20 - 480, SoundMixer.Rate / 20);
    }

    [Fact]
    public void Too_few_voices_cost_a_cue_and_not_the_play()
    {
        MoonCollectCueTrack track = Make(1, 0, 0.2f, 0.25f, 0.8f);
        Play(track, 1.6);
        Assert.Equal([0.5, 1.3], Starts());
        // The two lost cues share a single warning.
        Assert.Equal((2, 2, 1), (track.ScheduledCount, track.DroppedLateCount, _log.Warnings.Count));
    }

    public void Dispose() => _game.Dispose();

    MoonCollectCueTrack Make(int sources, params float[] times) =>
        new([.. Enumerable.Range(0, sources).Select(_ => new SoundSource(_mixer, SoundGroup.Effects))], _click, times);

    void Play(MoonCollectCueTrack track, double seconds, bool isOn = true)
    {
        for (int steps = (int)Math.Round(seconds * Clock.StepsPerSecond); steps > 0; steps--)
        {
            track.Update(_mixer.Time - SongStart, SongStart, isOn, 1, muted: false);
            Pull(Clock.StepSeconds);
        }
    }

    void Pull(double seconds)
    {
        for (int steps = (int)Math.Round(seconds * Clock.StepsPerSecond); steps > 0; steps--)
        {
            var samples = new float[StepFrames * 2];
            _mixer.Fill(samples);
            // The samples come in pairs, one for each ear, and the first of each pair is enough.
            for (int i = 0; i < samples.Length; i += 2)
                _heard.Add(samples[i]);
        }
    }

    /// <summary>When silence ended, in seconds of the audio clock.</summary>
    double[] Starts()
    {
        var starts = new List<double>();
        for (int i = 1; i < _heard.Count; i++)
            if (_heard[i] > 0 && _heard[i - 1] == 0)
                starts.Add(Math.Round((i - 1) / (double)SoundMixer.Rate, 3));
        return [.. starts];
    }
}
