/// <summary>Where sounds come from, before filters and rooms.</summary>
static class Sources
{
    /// <summary>Everything that a layer can be made of, by the name that recipes use.</summary>
    static readonly Dictionary<string, Source> _all = new()
    {
        ["sine"] = Wave(static (phase, _, bend) => Math.Sin(2 * Math.PI * phase + bend)),
        ["triangle"] = Wave(static (phase, _, _) => 4 * Math.Abs(phase - 0.5) - 1),
        ["saw"] = Wave(static (phase, step, _) => 2 * phase - 1 - Smooth(phase, step)),
        ["square"] = Wave(
            static (phase, step, _) => (phase < 0.5 ? 1 : -1) + Smooth(phase, step) - Smooth((phase + 0.5) % 1, step)
        ),
        ["noise"] = new(Hiss),
        ["crackle"] = new(Crackle),
        ["voice"] = new(Voice.Speak),
        ["string"] = new(Pluck, Rings: true),
        ["glass"] = Struck((1, 1, 1), (2.32, 0.7, 0.7), (4.25, 0.5, 0.5), (6.63, 0.35, 0.35), (9.38, 0.25, 0.25)),
        ["bell"] = Struck(
            (0.5, 1, 0.4),
            (1, 0.9, 1),
            (1.19, 0.7, 0.5),
            (1.5, 0.6, 0.3),
            (2, 0.6, 0.6),
            (2.74, 0.4, 0.35),
            (3.76, 0.3, 0.25),
            (5.1, 0.2, 0.2)
        ),
        ["steel"] = Struck(
            (1, 1, 1),
            (1.006, 0.9, 0.6),
            (2.756, 0.8, 0.8),
            (5.404, 0.6, 0.6),
            (8.933, 0.4, 0.4),
            (13.34, 0.25, 0.2)
        ),
        ["coin"] = Struck((1, 1, 1), (1.51, 0.9, 0.7), (2.38, 0.7, 0.6), (3.27, 0.5, 0.4), (4.14, 0.4, 0.3)),
        ["celesta"] = Struck((1, 1, 1), (3, 0.35, 0.3), (4.02, 0.5, 0.25), (6.5, 0.15, 0.15)),
        ["wood"] = Struck((1, 1, 1), (3.9, 0.35, 0.45), (9.2, 0.12, 0.2)),
        ["clay"] = Struck(
            (1, 1, 1),
            (1.58, 0.8, 0.8),
            (2.24, 0.6, 0.7),
            (2.92, 0.5, 0.5),
            (3.5, 0.4, 0.4),
            (5.3, 0.25, 0.3)
        ),
        ["stone"] = Struck((1, 1, 1), (1.41, 0.7, 0.8), (1.93, 0.5, 0.6), (2.63, 0.35, 0.4), (3.4, 0.25, 0.3)),
        ["drum"] = Struck((1, 1, 1), (1.594, 0.6, 0.6), (2.136, 0.45, 0.45), (2.653, 0.3, 0.3), (2.918, 0.25, 0.2)),
    };

    public static bool Knows(string make) => _all.ContainsKey(make);

    /// <summary>Whether it grows silent by itself.</summary>
    public static bool Rings(Layer layer) => Of(layer).Rings;

    public static void Fill(Span<float> sound, Layer layer, float[] pitch, Throat throat, Random random) =>
        Of(layer).Fill(sound, layer, pitch, throat, random);

    static Source Of(Layer layer) => _all[layer.make!]; // Only a layer that uses another sound has none.

    static void Hiss(Span<float> sound, Layer layer, float[] pitch, Throat throat, Random random)
    {
        foreach (ref float sample in sound)
            sample = random.NextSingle() * 2 - 1;
    }

    static void Crackle(Span<float> sound, Layer layer, float[] pitch, Throat throat, Random random)
    {
        const int ClickLoudness = 4;
        for (int i = 0; i < sound.Length; i++)
            if (random.NextSingle() < pitch[i] / Synthesiser.Rate)
                sound[i] = (random.NextSingle() * 2 - 1) * ClickLoudness;
    }

    /// <param name="rings">
    /// What rings in a struck body: how many times the lowest tone, how long and how loud beside it.
    /// </param>
    static Source Struck(params (double Ratio, double Length, double Gain)[] rings) =>
        new(
            (sound, layer, pitch, _, random) =>
            {
                foreach ((double ratio, double length, double gain) in rings)
                    Ring(sound, pitch[0] * ratio * (1 + 0.002 * random.NextSingle()), layer.fade * length, gain);
            },
            Rings: true
        );

    /// <summary>One partial, which dies away within the given seconds.</summary>
    static void Ring(Span<float> sound, double frequency, double seconds, double gain)
    {
        // Nobody hears a higher tone.
        const int HighestTone = 18000;
        if (frequency > HighestTone)
            return;
        double turn = 2 * Math.PI * frequency / Synthesiser.Rate,
            fall = Math.Pow(10, -3 / (seconds * Synthesiser.Rate));
        double before = 0,
            now = gain * Math.Sin(turn) * fall,
            next = 2 * Math.Cos(turn) * fall,
            square = fall * fall;
        for (int i = 1; i < sound.Length && i < seconds * 1.3 * Synthesiser.Rate; i++)
        {
            sound[i] += (float)now;
            double later = next * now - square * before;
            before = now;
            now = later;
        }
    }

    /// <summary>
    /// A line as long as one swing of the string goes round and round, and each time it comes back a little duller and
    /// weaker.
    /// </summary>
    static void Pluck(Span<float> sound, Layer layer, float[] pitch, Throat throat, Random random)
    {
        // How much of a sample is mixed into the next one. That also holds the line back by this part of a sample.
        const double Dullness = 0.35;
        // The least part of a sample for which the filter below can hold the line back.
        const double LeastRest = 0.1;
        const float Softness = 0.45f,
            Loudness = 2.5f;
        double frequency = pitch[0],
            period = Synthesiser.Rate / frequency - Dullness;
        int length = (int)(period - LeastRest);
        float rest = (float)(period - length),
            bend = (1 - rest) / (1 + rest);
        // The string falls to a thousandth while the layer fades.
        float keep = (float)Math.Pow(10, -3 / (layer.fade * frequency));
        float[] line = SoftNoise(length, Softness, random);
        float last = 0,
            passed = 0,
            passedIn = 0;
        for (int i = 0; i < sound.Length; i++)
        {
            int place = i % length;
            float now = line[place];
            sound[i] = now * Loudness;
            float dull = (float)(1 - Dullness) * now + (float)Dullness * last;
            last = now;
            // Lets all tones pass, but later by the rest of a sample: so the string is in tune.
            passed = bend * (dull - passed) + passedIn;
            passedIn = dull;
            line[place] = passed * keep;
        }
    }

    /// <summary>Noise around zero, without the part that would only shift a string.</summary>
    static float[] SoftNoise(int length, float softness, Random random)
    {
        var noise = new float[length];
        float soft = 0,
            mean = 0;
        for (int i = 0; i < length; i++)
        {
            soft += softness * (random.NextSingle() * 2 - 1 - soft);
            noise[i] = soft;
            mean += soft / length;
        }
        for (int i = 0; i < length; i++)
            noise[i] -= mean;
        return noise;
    }

    /// <param name="wave">
    /// A part of a turn, from 0 to 1, gives the sample. It also gets how much of the turn one sample takes, and how far
    /// the layer's bite bends a sine.
    /// </param>
    static Source Wave(Func<double, double, double, double> wave) =>
        new((sound, layer, pitch, _, random) => Turn(sound, layer, pitch, wave, random));

    static void Turn(
        Span<float> sound,
        Layer layer,
        float[] pitch,
        Func<double, double, double, double> wave,
        Random random
    )
    {
        float[]? bite = layer.bite?.Over(sound.Length);
        int copies = layer.detune > 0 ? 3 : 1;
        for (int copy = 0; copy < copies; copy++)
        {
            double off = copies == 1 ? 1 : Math.Pow(2, (copy - 1) * layer.detune / 12);
            double phase = copies == 1 ? 0 : random.NextDouble(),
                bender = 0;
            for (int i = 0; i < sound.Length; i++)
            {
                double step = pitch[i] * off / Synthesiser.Rate;
                phase += step;
                phase -= Math.Floor(phase);
                bender += step * layer.ratio;
                double bend = bite is null ? 0 : bite[i] * Math.Sin(2 * Math.PI * bender);
                sound[i] += (float)wave(phase, step, bend) / copies;
            }
        }
    }

    /// <summary>Rounds the jump of a saw or square, which would otherwise ring at wrong pitches.</summary>
    public static double Smooth(double phase, double step)
    {
        if (phase < step)
        {
            double t = phase / step;
            return t + t - t * t - 1;
        }
        if (phase > 1 - step)
        {
            double t = (phase - 1) / step;
            return t * t + t + t + 1;
        }
        return 0;
    }

    delegate void Filling(Span<float> sound, Layer layer, float[] pitch, Throat throat, Random random);

    readonly record struct Source(Filling Fill, bool Rings = false);
}
