/// <summary>Makes a rendered effect fit to play: no silence around it, no click, as loud as its family.</summary>
static class Mastering
{
    const float Ceiling = 0.89f;

    /// <summary>
    /// How often the sound is brought to its loudness: rounding off the peaks makes it softer each time.
    /// </summary>
    const int Rounds = 4;

    /// <summary>
    /// As parts of the loudest sample: a sound begins with the first sample above the one, and ends with the last above
    /// the other.
    /// </summary>
    const float Begins = 0.01f,
        Ends = 0.002f;

    /// <summary>How long a sound fades in and out. Fading out takes at most that part of a short sound.</summary>
    const double FadeInSeconds = 0.002,
        FadeOutSeconds = 0.02,
        MostFadeOut = 0.2;

    public static float[] Finish(float[] rendered, double loudness)
    {
        Filter.Run(rendered, new Curve("30"), Filter.Pass.High, 0.7);
        float most = rendered.Max(Math.Abs);
        int start = Array.FindIndex(rendered, sample => Math.Abs(sample) > most * Begins);
        int end = Array.FindLastIndex(rendered, sample => Math.Abs(sample) > most * Ends) + 1;
        float[] sound = rendered[start..end];
        Ramp(sound, FadeInSeconds);
        Array.Reverse(sound);
        Ramp(sound, Math.Min(FadeOutSeconds, sound.Length * MostFadeOut / Synthesiser.Rate));
        Array.Reverse(sound);

        for (int round = 0; round < Rounds; round++)
        {
            float gain = (float)Loudness.Gain(loudness - Loudness.Loudest(sound));
            for (int i = 0; i < sound.Length; i++)
                sound[i] = Soften(sound[i] * gain);
        }
        return sound;
    }

    /// <summary>Leaves soft samples alone, bends the loud ones and never goes above the ceiling.</summary>
    public static float Soften(float sample)
    {
        const float Soft = Ceiling * 0.6f,
            Room = Ceiling - Soft;
        float size = Math.Abs(sample);
        return size <= Soft ? sample : MathF.CopySign(Soft + Room * MathF.Tanh((size - Soft) / Room), sample);
    }

    static void Ramp(Span<float> sound, double seconds)
    {
        int length = Math.Min(sound.Length, (int)(seconds * Synthesiser.Rate));
        for (int i = 0; i < length; i++)
            sound[i] *= 0.5f - 0.5f * MathF.Cos(MathF.PI * i / length);
    }
}
