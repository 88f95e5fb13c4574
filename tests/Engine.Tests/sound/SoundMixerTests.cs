/*
 * Plays made clips through a mixer, pulls the frames it would give to a device and compares them
 * with numbers worked out by hand. Most clips are flat, so a sample shows the volume directly,
 * ramps included. The mixer's time moves on only when frames are pulled or a silent mixer is
 * stepped, so, apart from the test with a second thread, each test decides exactly what happens
 * between two calls.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class SoundMixerTests
{
    // A full ramp within 2 ms.
    const float SteepestRamp = 1 / 96f;

    /// <summary>
    /// xUnit makes a new instance for each test, so no sound or time is carried from one to the
    /// next.
    /// </summary>
    readonly SoundMixer _mixer = new();

    [Fact]
    public void A_clip_starts_at_its_exact_moment()
    {
        _mixer.Left(1000);
        _mixer.Source(Sounds.Flat()).PlayAt(3210.0 / SoundMixer.Rate);
        float[] heard = _mixer.Left(4000);
        // The first 1000 frames are already gone, so frame 3210 is number 2210 here. The ramp
        // starts from zero there, and the first sample that differs from zero is the one after it.
        Assert.Equal(3210 - 1000 + 1, Array.FindIndex(heard, sample => sample != 0));
        Assert.Equal(0.5f, heard[^1], 0.001f);
    }

    /// <summary>
    /// Each entry is a change that would make the wave jump if it took effect at once. The name is
    /// also used by the test, to tell which changes come back to the same level.
    /// </summary>
    public static TheoryData<string, Action<SoundMixer, SoundSource>> Cuts =>
        new()
        {
            { "stop", (_, source) => source.Stop() },
            { "pause", (_, source) => source.Pause() },
            { "play again", (_, source) => source.Play() },
            { "seek", (_, source) => source.Time = 0.5 },
            {
                "another clip",
                (_, source) =>
                {
                    source.Clip = Sounds.Flat(-0.5f);
                    source.Play();
                }
            },
            { "volume", (_, source) => source.Volume = 0 },
            {
                "place",
                (_, source) =>
                {
                    source.PlaceShare = 1;
                    source.Place = new(80, 0);
                }
            },
            { "group", (mixer, _) => mixer.SetVolume(SoundGroup.Effects, 0) },
            { "pause of all", (mixer, _) => mixer.IsPaused = true },
            { "end of the clip", (_, source) => source.Time = 0.99 },
        };

    [Theory, MemberData(nameof(Cuts))]
    public void Nothing_cracks(string what, Action<SoundMixer, SoundSource> cut)
    {
        SoundSource source = _mixer.Source(Sounds.Flat());
        source.Play();
        float[] before = _mixer.Left(5000);
        cut(_mixer, source);
        float[] after = _mixer.Left(5000);
        Assert.Equal(0.5f, before[^1], 0.001f);
        // A flat clip sounds the same from any place, so playing again and seeking end at 0.5 as
        // before. All others must have moved away from it, or the check for cracks would prove
        // nothing.
        Assert.True(what is "play again" or "seek" || Math.Abs(after[^1] - 0.5f) > 0.4f, "It has changed nothing.");
        // Both pieces are joined, so that the step between them is measured too. The lower bound
        // makes sure that there was a ramp at all.
        Assert.InRange(before.Concat(after).ToArray().LargestStep(), 0.0001f, SteepestRamp);
    }

    [Theory, InlineData(1), InlineData(0.73f)]
    public void A_loop_has_no_seam(float pitch)
    {
        // 17 whole waves: every round joins the one before it.
        float[] wave = Sounds.Sine(17 * 10, 4800);
        SoundSource source = _mixer.Source(SoundClip.FromSamples("wave", wave));
        (source.Loop, source.Pitch) = (true, pitch);
        source.Play();
        float[] heard = _mixer.Left(48000);
        // The first 200 frames are left out because the volume still rises there. With pitch 0.73
        // the 170 Hz become 124.1 Hz, and the end of a round falls between two samples.
        for (int i = 200; i < heard.Length; i++)
            Assert.Equal(0.5 * Math.Sin(i * (double)pitch * 170 * Math.Tau / SoundMixer.Rate), heard[i], 0.0005);
    }

    [Fact]
    public async Task Packed_music_loops_to_the_sample()
    {
        // 57600 frames hold 120 whole waves of 100 Hz and 360 of 300 Hz, so the music itself has
        // no jump where it starts over.
        float[] tune = Sounds.Sine(100, 57600);
        SoundClip clip = SoundClip.FromFile("tune", Sounds.Ogg(tune, Sounds.Sine(300, 57600)));
        Assert.Equal((57600, 2), (clip.Frames, clip.Channels));
        await clip.Prepare();
        SoundSource source = _mixer.Source(clip);
        source.Loop = true;
        source.Play();
        float[] heard = _mixer.Left(57600 * 3);
        // The second and third rounds must be equal to the last bit. The first is not compared, as
        // it begins with a ramp.
        Assert.Equal(heard[57600..115200], heard[115200..]);
        // Packing loses a little, hence the wide tolerance. A loop that is off by some frames
        // would still exceed it.
        Assert.InRange(tune.Zip(heard[57600..], (made, played) => Math.Abs(made - played)).Max(), 0, 0.05f);
    }

    [Fact]
    public void The_quietest_of_too_many_are_unheard_until_there_is_room()
    {
        // Each has its own volume, so the sum tells which are heard.
        SoundSource[] sources = [.. Enumerable.Range(1, 60).Select(i => _mixer.Source(Sounds.Flat(0.01f, 10)))];
        for (int i = 0; i < sources.Length; i++)
        {
            sources[i].Volume = (i + 1) / 60f;
            sources[i].Play();
        }
        // Only the 48 loudest are heard, numbers 13 to 60: 0.01 * 1752 / 60 = 0.292. Every source
        // has a clip of its own, because copies of one clip that begin together are turned down.
        Assert.Equal(0.01f * Enumerable.Range(13, 48).Sum() / 60f, _mixer.Left(2000)[^1], 0.001f);
        Assert.All(sources, source => Assert.True(source.IsPlaying));
        foreach (SoundSource loud in sources[12..])
            loud.Stop();
        // The twelve that were unheard have gone on playing and now come in: 0.01 * 78 / 60 =
        // 0.013.
        Assert.Equal(0.01f * Enumerable.Range(1, 12).Sum() / 60f, _mixer.Left(2000)[^1], 0.001f);
    }

    [Fact]
    public void A_source_that_stands_still_with_all_sound_still_counts_as_playing()
    {
        SoundSource source = _mixer.Source(Sounds.Flat(seconds: 0.5));
        source.Play();
        _mixer.Left(4800);
        _mixer.IsPaused = true;
        // Gives the fade time to end, so that the place noted next is the one where the source
        // stands still.
        _mixer.Left(480);
        double place = source.Time,
            time = _mixer.Time;
        _mixer.Left(48000);
        Assert.True(source.IsPlaying);
        // One second of frames moves the mixer's clock by one, but not the source.
        Assert.Equal((place, time + 1), (source.Time, _mixer.Time));
        _mixer.IsPaused = false;
        // The clip has 24000 frames and some were played before the pause, so this is more than
        // enough to reach its end.
        _mixer.Left(24000);
        Assert.False(source.IsPlaying);
        Assert.Equal(0, source.Time);
    }

    [Fact]
    public void A_paused_source_goes_on_where_it_was_and_a_new_play_begins_anew()
    {
        SoundSource source = _mixer.Source(Sounds.Flat());
        source.Time = 0.25;
        source.Play();
        // A time set before the first Play is where it begins. Only a Play on a source that has
        // already played goes back to 0, as the end of this test shows.
        Assert.Equal(0.25, source.Time);
        _mixer.Left(12000);
        source.Pause();
        Assert.False(source.IsPlaying);
        _mixer.Left(12000);
        source.Resume();
        _mixer.Left(4800);
        // 0.25 at the start, 0.25 before the pause and 0.1 after it. The 12000 frames pulled
        // during the pause don't count.
        Assert.Equal(0.6, source.Time, 0.01);
        source.Play();
        Assert.Equal(0, source.Time);
        Assert.True(source.IsPlaying);
    }

    [Fact]
    public void Far_sounds_are_weaker_and_come_from_their_side()
    {
        SoundSource source = _mixer.Source(Sounds.Flat());
        (source.Place, source.PlaceShare) = (new Vector2(110, 50), 1);
        _mixer.Ear = new Vector2(100, 50);
        source.Play();
        var samples = new float[2000];
        _mixer.Fill(samples);
        // Left and right alternate, so the last sample is the right side and the one before it the
        // left. The source lies 10 to the right of the ear, and the right side must be at least
        // three times as loud.
        Assert.InRange(samples[^1], 0.2f, 0.4f);
        Assert.InRange(samples[^2], 0.02f, samples[^1] / 3);
    }

    [Fact]
    public void Sources_with_one_filter_sound_like_their_sum_through_it()
    {
        float[] low = Sounds.Sine(200, 24000, 0.2f),
            high = Sounds.Sine(6000, 24000, 0.2f);
        float[] apart = Heard(low, high),
            together = Heard([.. low.Zip(high, (a, b) => a + b)]);
        // Two sources that share a filter give the same as one source with both waves added up, so
        // the mixer may filter their sum.
        Assert.InRange(apart.Zip(together, (a, b) => Math.Abs(a - b)).Max(), 0, 0.001f);
        // The high one is gone, the low one is not.
        Assert.Equal(low[..12000].Strength(), apart[4000..16000].Strength(), 0.01);

        static float[] Heard(params float[][] waves)
        {
            var mixer = new SoundMixer();
            var filter = new SoundFilter { LowPassHz = 800 };
            foreach (float[] wave in waves)
            {
                SoundSource source = mixer.Source(SoundClip.FromSamples("wave", wave));
                source.Filter = filter;
                source.Play();
            }
            return mixer.Left(24000);
        }
    }

    [Fact]
    public void A_hall_rings_on_and_dies_away()
    {
        SoundSource source = _mixer.Source(SoundClip.FromSamples("knock", Sounds.Sine(500, 4800)));
        source.Filter = new SoundFilter { Hall = 1, HallSeconds = 1 };
        source.Play();
        float[] heard = _mixer.Left(48000 * 4);
        // The knock lasts 4800 frames. All that is heard from 9600 on comes from the hall.
        Assert.InRange(heard[9600..14400].Strength(), 0.02, 0.3);
        // One second after the knock has ended, its strength of 0.354 must have fallen below a
        // thousandth.
        Assert.InRange(heard[52800..57600].Strength(), 0.00001, 0.001);
        // Exactly zero, not merely very quiet: the hall has to come to an end.
        Assert.Equal(0, heard[^1]);
    }

    [Fact]
    public void A_hall_answers_also_where_a_device_asks_for_little_at_a_time()
    {
        SoundSource source = _mixer.Source(SoundClip.FromSamples("knock", Sounds.Sine(500, 480)));
        source.Filter = new SoundFilter { Hall = 1 };
        source.Play();
        var heard = new float[9600];
        // 128 values are 64 frames, far fewer than the 331 that the other tests pull at a time.
        for (int at = 0; at < heard.Length; at += 128)
            _mixer.Fill(heard.AsSpan(at, 128));
        // These are values, not frames: the second half begins at frame 2400, long after the
        // knock's 480.
        Assert.InRange(heard[4800..].Strength(), 0.001, 0.3);
    }

    [Fact]
    public void However_many_sound_at_once_nothing_is_cut_off()
    {
        SoundClip clip = SoundClip.FromSamples("wave", Sounds.Sine(100, 48000, 0.7f));
        SoundSource source = _mixer.Source(clip);
        source.Play();
        // 4800 frames are ten whole waves, so the copies started next swing in step with the first
        // source. Simply added up, all 21 would reach 14.7.
        float[] alone = _mixer.Left(4800);
        for (int i = 0; i < 20; i++)
            source.PlayOnce(clip);
        float[] crowd = _mixer.Left(24000);
        Assert.Equal(0.7f, alone.Max(), 0.001f);
        Assert.InRange(crowd.Max(Math.Abs), 0.7f, 0.9999f);
        // Turned down as a whole, not squared off: hardly a sample lies near the limit.
        Assert.InRange(crowd[4800..].Count(sample => Math.Abs(sample) > 0.9f), 0, 20);
    }

    [Fact]
    public void After_a_bang_the_sound_becomes_exactly_as_it_was()
    {
        SoundSource source = _mixer.Source(Sounds.Flat(seconds: 5));
        source.Play();
        float before = _mixer.Left(4800)[^1];
        SoundSource bang = _mixer.Source(Sounds.Flat(0.9f, seconds: 0.1));
        bang.Play();
        // The sum would be 0.5 + 0.9 = 1.4 in the middle of the bang, so the mixer has to turn it
        // down.
        Assert.True(_mixer.Left(4800)[2400] < 1);
        // The comparison is exact: the volume must come back fully, not just nearly. The long clip
        // lasts 5 seconds and is still playing after these 4.2.
        Assert.Equal(before, _mixer.Left(4 * SoundMixer.Rate)[^1]);
    }

    [Fact]
    public void Copies_that_begin_together_do_not_add_up_to_a_bang()
    {
        SoundClip blow = Sounds.Flat(0.1f);
        for (int i = 0; i < 6; i++)
            _mixer.Source(blow).Play();
        float six = _mixer.Left(1000)[^1];
        // Six times 0.1 would be 0.6, but copies of one clip that start in the same moment count
        // for less.
        Assert.InRange(six, 0.15f, 0.3f);
        _mixer.Source(blow).Play();
        // The seventh starts 1000 frames later and adds its full 0.1, while the six keep their
        // level.
        Assert.Equal(six + 0.1f, _mixer.Left(1000)[^1], 0.001f);
    }

    [Fact]
    public void Without_listeners_sounds_end_at_the_same_moment()
    {
        var mixer = new SoundMixer(isSilent: true);
        SoundSource source = mixer.Source(Sounds.Flat(seconds: 0.5));
        source.Pitch = 2;
        source.Play();
        // At double pitch half a second lasts 0.25 seconds, which is 30 steps. One step is left
        // out on either side, so that rounding can't decide the result.
        for (int i = 0; i < 29; i++)
            mixer.Step(1 / 120.0);
        Assert.True(source.IsPlaying);
        for (int i = 0; i < 2; i++)
            mixer.Step(1 / 120.0);
        Assert.False(source.IsPlaying);
        Assert.Equal(31 / 120.0, mixer.Time, 0.0001);
    }

    [Fact]
    public void A_busy_buffer_allocates_nothing()
    {
        SoundClip clip = Sounds.Flat(0.01f, 0.1);
        var sources = Enumerable.Range(0, 60).Select(_ => _mixer.Source(clip)).ToArray();
        var filter = new SoundFilter { Hall = 1 };
        var samples = new float[1024];
        // The first round is not measured: whatever is set up only once, such as compiled methods,
        // is there before the second one is counted.
        Play();
        Assert.Equal(0, Garbage.Of(Play));

        void Play()
        {
            for (int i = 0; i < 100; i++)
            {
                SoundSource source = sources[i % sources.Length];
                source.Filter = filter;
                source.Pitch = 1 + i * 0.001f;
                source.Play();
                _mixer.Fill(samples);
            }
        }
    }

    /// <summary>A device that had no processor for a while takes over all that happened since.</summary>
    [Fact]
    public void The_last_of_a_thousand_starts_is_heard()
    {
        SoundSource source = _mixer.Source(Sounds.Flat(seconds: 0.1));
        // No frame is pulled in between, so all thousand starts wait for the mixer at once. The
        // last must not be lost among them.
        for (int i = 0; i < 1000; i++)
            source.Play();
        Assert.NotEqual(0, _mixer.Left(1000)[^1]);
        Assert.True(source.IsPlaying);
    }

    [Fact]
    public async Task Game_and_device_work_side_by_side()
    {
        SoundSource source = _mixer.Source(Sounds.Flat(seconds: 0.05));
        // Or it could end between two lines of this thread, which may have to wait for a processor.
        source.Loop = true;
        bool isOver = false;
        Task device = Task.Run(
            () =>
            {
                while (!Volatile.Read(ref isOver))
                    _mixer.Left(64);
            },
            TestContext.Current.CancellationToken
        );
        for (int i = 0; i < 20000; i++)
        {
            source.Play();
            Assert.True(source.IsPlaying);
            // The other thread may move the source between any two lines here, so only the range
            // of the time is certain.
            Assert.InRange(source.Time, 0, 0.05);
            source.Volume = i % 2;
            if (i % 7 == 0)
                source.Stop();
        }
        source.Stop();
        Volatile.Write(ref isOver, true);
        await device;
        Assert.False(source.IsPlaying);
        // The device's thread has ended by now, so this one may pull. 1000 frames leave enough
        // time for the last ramp down.
        Assert.Equal(0, _mixer.Left(1000)[^1]);
    }
}
