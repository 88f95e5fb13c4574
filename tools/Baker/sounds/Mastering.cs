/// <summary>Makes a rendered effect fit to play: no silence around it, no click, as loud as its family.</summary>
static class Mastering
{
    const float Ceiling = 0.89f;

    public static float[] Finish(float[] sound, double loudness)
    {
        Filter.Run(sound, new Curve("30"), Filter.Pass.High, 0.7);
        float most = sound.Max(Math.Abs);
        int start = Array.FindIndex(sound, sample => Math.Abs(sample) > most * 0.01f);
        int end = Array.FindLastIndex(sound, sample => Math.Abs(sample) > most * 0.002f) + 1;
        sound = sound[start..end];
        Ramp(sound, 0.002);
        Array.Reverse(sound);
        Ramp(sound, Math.Min(0.02, sound.Length * 0.2 / Synthesiser.Rate));
        Array.Reverse(sound);

        // Rounding off the peaks makes it softer, so it is measured again.
        for (int tries = 0; tries < 4; tries++)
        {
            float gain = (float)Loudness.Gain(loudness - Loudness.Loudest(sound));
            for (int i = 0; i < sound.Length; i++)
                sound[i] = Round(sound[i] * gain);
        }
        return sound;
    }

    /// <summary>Leaves what is below half of the ceiling alone and never goes above it.</summary>
    public static float Round(float sample)
    {
        const float free = Ceiling * 0.6f;
        float size = Math.Abs(sample);
        return size <= free
            ? sample
            : MathF.CopySign(free + (Ceiling - free) * MathF.Tanh((size - free) / (Ceiling - free)), sample);
    }

    static void Ramp(Span<float> sound, double seconds)
    {
        int length = Math.Min(sound.Length, (int)(seconds * Synthesiser.Rate));
        for (int i = 0; i < length; i++)
            sound[i] *= 0.5f - 0.5f * MathF.Cos(MathF.PI * i / length);
    }
}
