/// <summary>How loud ears find a sound, in decibels: high tones count more, deep ones hardly.</summary>
static class Loudness
{
    // An ear adds up what it hears in about a tenth of a second, so a shorter sound seems softer.
    const int Window = Synthesiser.Rate / 10;

    /// <summary>The loudest moment of an effect.</summary>
    public static double Loudest(ReadOnlySpan<float> sound)
    {
        double[] power = Weighted(sound);
        double sum = 0,
            most = 0;
        for (int i = 0; i < power.Length; i++)
        {
            sum += power[i] - (i >= Window ? power[i - Window] : 0);
            most = Math.Max(most, sum);
        }
        return Decibels(most / Window);
    }

    /// <summary>The whole of a track.</summary>
    public static double Mean(ReadOnlySpan<float> left, ReadOnlySpan<float> right) =>
        Decibels(Weighted(left).Average() + Weighted(right).Average());

    /// <summary>What makes a sound so many decibels louder.</summary>
    public static double Gain(double decibels) => Math.Pow(10, decibels / 20);

    static double Decibels(double power) => -0.691 + 10 * Math.Log10(power + 1e-12);

    /// <summary>The two filters of the broadcasting standard for loudness, at 48 kHz.</summary>
    static double[] Weighted(ReadOnlySpan<float> sound)
    {
        var power = new double[sound.Length];
        // What each filter still has of its last two samples.
        double shelfLast = 0,
            shelfBefore = 0,
            highLast = 0,
            highBefore = 0;
        for (int i = 0; i < sound.Length; i++)
        {
            double sample = sound[i];
            double shelf = 1.53512485958697 * sample + shelfLast;
            shelfLast = -2.69169618940638 * sample + 1.69065929318241 * shelf + shelfBefore;
            shelfBefore = 1.19839281085285 * sample - 0.73248077421585 * shelf;
            double high = shelf + highLast;
            highLast = -2 * shelf + 1.99004745483398 * high + highBefore;
            highBefore = shelf - 0.99007225036621 * high;
            power[i] = high * high;
        }
        return power;
    }
}
