using Engine;

/// <summary>
/// Computes the short tones that are heard during a song. Those for landings and good strikes are A, E and B. They go
/// with many chords, so a full combo sounds like a melody over the song.
/// </summary>
public static class MoonCollectTones
{
    const int Rate = 22050,
        ClickSamples = 1102;

    public static SoundClip Landing() => Tone("MoonCollect_LandingCue", 880, 1760, 0.065);

    public static SoundClip Perfect() => Tone("MoonCollect_PerfectCue", 1320, 1980, 0.11);

    public static SoundClip Good() => Tone("MoonCollect_GoodCue", 660, 990, 0.06);

    public static SoundClip BeatClick() =>
        Make("MoonCollect_BeatClick", ClickSamples, sample =>
            Math.Exp(-sample / 150.0) * Math.Sin(Math.Tau * 1200 * sample / Rate)
        );

    static SoundClip Tone(string name, double low, double high, double seconds) =>
        Make(name, (int)Math.Ceiling(seconds * Rate), sample =>
        {
            double time = sample / (double)Rate;
            // Without a soft beginning and end, each tone would click.
            double loudness =
                Math.Exp(-time / (0.22 * seconds))
                * Math.Min(1, time / 0.0015)
                * Math.Clamp((seconds - time) / 0.006, 0, 1);
            return loudness * (0.58 * Math.Sin(Math.Tau * low * time) + 0.22 * Math.Sin(Math.Tau * high * time));
        });

    static SoundClip Make(string name, int samples, Func<int, double> sound) =>
        SoundClip.FromSamples(
            name,
            [.. Enumerable.Range(0, samples).Select(sample => (float)sound(sample))],
            rate: Rate
        );
}
