using Engine;
using Microsoft.Extensions.Time.Testing;
using Xunit;

public sealed class AudioClockTests
{
    [Fact]
    public void The_clock_runs_smoothly_while_the_device_asks_in_lumps()
    {
        var time = new FakeTimeProvider(DateTimeOffset.MinValue);
        var mixer = new SoundMixer(time);
        var samples = new float[2048];
        var chance = new Random(5);
        double due = 0,
            last = 0,
            worst = 0,
            first = 0;
        for (int tick = 0; tick < 100_000; tick++)
        {
            double real = tick * 0.0001;
            time.SetUtcNow(time.Start.AddSeconds(real));
            // 21 ms at a time, up to 8 ms late.
            if (real >= due)
            {
                mixer.Fill(samples);
                due = mixer.FilledSeconds + chance.NextDouble() * 0.008;
            }
            double now = mixer.Time;
            Assert.InRange(now - last, 0, 0.0002);
            last = now;
            // Once the clock has settled, it keeps its distance to the real time.
            double off = now - real;
            if (tick == 30_000)
                first = off;
            if (tick > 30_000)
                worst = Math.Max(worst, Math.Abs(off - first));
        }
        Assert.InRange(worst, 0, 0.002);
    }

    [Fact]
    public void A_device_that_stops_holds_the_clock_and_only_skipped_sound_makes_it_jump()
    {
        var time = new FakeTimeProvider(DateTimeOffset.MinValue);
        var mixer = new SoundMixer(time);
        mixer.Fill(new float[960]);
        time.Advance(TimeSpan.FromSeconds(5));
        double held = mixer.Time;
        Assert.InRange(held, 0.01, 0.1);
        mixer.Fill(new float[960]);
        Assert.InRange(mixer.Time, held, held + 0.01);
        Assert.Equal(0, mixer.ClockJumps);
        // The device wants half a second at once: the player has missed that much.
        mixer.Fill(new float[SoundMixer.Rate]);
        mixer.Fill(new float[960]);
        Assert.Equal(1, mixer.ClockJumps);
    }

    /// <summary>A player who presses exactly on what is heard, beat by beat, is judged to be on it.</summary>
    [Theory]
    [InlineData(10, 0, 0)]
    [InlineData(10, 8, 35)]
    [InlineData(21, 12, 90)]
    public void A_press_is_placed_where_it_was_heard(
        int lumpMilliseconds,
        int latestMilliseconds,
        int delayMilliseconds
    )
    {
        var time = new FakeTimeProvider(DateTimeOffset.MinValue);
        var mixer = new SoundMixer(time) { DelaySeconds = delayMilliseconds / 1000.0 };
        var samples = new float[lumpMilliseconds * SoundMixer.Rate / 1000 * 2];
        var chance = new Random(3);
        double worst = 0;
        for (int lump = 0; lump < 3000; lump++)
        {
            // The device plays evenly, but its thread wakes up late.
            double due = lump * lumpMilliseconds / 1000.0;
            double real = due + chance.NextDouble() * latestMilliseconds / 1000;
            time.SetUtcNow(time.Start.AddSeconds(real));
            mixer.Fill(samples);
            // The game hears of a press up to 60 ms after it happened.
            double pressed = real - chance.NextDouble() * 0.06,
                heard = pressed - delayMilliseconds / 1000.0;
            if (due > 2)
                worst = Math.Max(worst, Math.Abs(mixer.TimeAt(pressed) - heard));
        }
        Assert.InRange(worst, 0, 0.002);
    }
}
