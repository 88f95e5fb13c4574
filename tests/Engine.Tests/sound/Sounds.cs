using Engine;

/// <summary>Made sounds, and what came out of the mixer.</summary>
static class Sounds
{
    /// <summary>All samples alike, so that what comes out is the volume itself.</summary>
    public static SoundClip Flat(float level = 0.5f, double seconds = 1) =>
        SoundClip.FromSamples("flat", Enumerable.Repeat(level, (int)(seconds * SoundMixer.Rate)).ToArray());

    public static float[] Sine(double hertz, int frames, float level = 0.5f) =>
        [.. Enumerable.Range(0, frames).Select(i => level * (float)Math.Sin(i * hertz * Math.Tau / SoundMixer.Rate))];

    public static SoundSource Source(this SoundMixer mixer, SoundClip clip) =>
        new(mixer, SoundGroup.Effects) { Clip = clip };

    /// <summary>The left side of the next frames, pulled in pieces as odd as a device's.</summary>
    public static float[] Left(this SoundMixer mixer, int frames)
    {
        var left = new List<float>(frames);
        while (left.Count < frames)
        {
            int piece = Math.Min(frames - left.Count, 331);
            var samples = new float[piece * 2];
            mixer.Fill(samples);
            for (int i = 0; i < samples.Length; i += 2)
                left.Add(samples[i]);
        }
        return [.. left];
    }

    public static float LargestStep(this IReadOnlyList<float> samples) =>
        Enumerable.Range(1, samples.Count - 1).Max(i => Math.Abs(samples[i] - samples[i - 1]));

    public static double Strength(this IEnumerable<float> samples) =>
        Math.Sqrt(samples.Average(sample => (double)sample * sample));

    public static byte[] Ogg(params float[][] channels)
    {
        var file = new MemoryStream();
        PackedLoop.Write(file, channels);
        return file.ToArray();
    }
}
