/// <summary>Where sounds come from, before filters and rooms.</summary>
static class Sources
{
    /// <summary>What rings in a struck body: how many times the lowest tone, how long and how loud beside it.</summary>
    static readonly Dictionary<string, (double Ratio, double Length, double Gain)[]> _materials = new()
    {
        ["glass"] = [(1, 1, 1), (2.32, 0.7, 0.7), (4.25, 0.5, 0.5), (6.63, 0.35, 0.35), (9.38, 0.25, 0.25)],
        ["bell"] =
        [
            (0.5, 1, 0.4),
            (1, 0.9, 1),
            (1.19, 0.7, 0.5),
            (1.5, 0.6, 0.3),
            (2, 0.6, 0.6),
            (2.74, 0.4, 0.35),
            (3.76, 0.3, 0.25),
            (5.1, 0.2, 0.2),
        ],
        ["steel"] =
        [
            (1, 1, 1),
            (1.006, 0.9, 0.6),
            (2.756, 0.8, 0.8),
            (5.404, 0.6, 0.6),
            (8.933, 0.4, 0.4),
            (13.34, 0.25, 0.2),
        ],
        ["coin"] = [(1, 1, 1), (1.51, 0.9, 0.7), (2.38, 0.7, 0.6), (3.27, 0.5, 0.4), (4.14, 0.4, 0.3)],
        ["celesta"] = [(1, 1, 1), (3, 0.35, 0.3), (4.02, 0.5, 0.25), (6.5, 0.15, 0.15)],
        ["wood"] = [(1, 1, 1), (3.9, 0.35, 0.45), (9.2, 0.12, 0.2)],
        ["clay"] = [(1, 1, 1), (1.58, 0.8, 0.8), (2.24, 0.6, 0.7), (2.92, 0.5, 0.5), (3.5, 0.4, 0.4), (5.3, 0.25, 0.3)],
        ["stone"] = [(1, 1, 1), (1.41, 0.7, 0.8), (1.93, 0.5, 0.6), (2.63, 0.35, 0.4), (3.4, 0.25, 0.3)],
        ["drum"] = [(1, 1, 1), (1.594, 0.6, 0.6), (2.136, 0.45, 0.45), (2.653, 0.3, 0.3), (2.918, 0.25, 0.2)],
    };

    /// <summary>Strengths of the four resonances of a mouth, and how wide they are.</summary>
    static readonly float[] _mouthGains = [1, 0.7f, 0.4f, 0.2f],
        _mouthWidths = [90, 110, 170, 250];

    static readonly Dictionary<string, float[]> _mouths = new()
    {
        ["a"] = [730, 1090, 2440, 3400],
        ["e"] = [530, 1840, 2480, 3500],
        ["i"] = [270, 2290, 3010, 3700],
        ["o"] = [570, 840, 2410, 3300],
        ["u"] = [300, 870, 2240, 3200],
        ["m"] = [250, 900, 2100, 3000],
        ["r"] = [490, 1350, 1690, 2900],
    };

    public static bool Knows(string make) =>
        make is "sine" or "triangle" or "saw" or "square" or "noise" or "crackle" or "string" or "voice"
        || _materials.ContainsKey(make);

    public static bool CanSay(string vowels) =>
        vowels.Split(' ').All(vowel => vowel == "own" || _mouths.ContainsKey(vowel));

    /// <summary>Whether it grows silent by itself.</summary>
    public static bool Rings(string? make) => make == "string" || (make is not null && _materials.ContainsKey(make));

    public static void Fill(Span<float> sound, Layer layer, float[] pitch, Throat throat, Random random)
    {
        switch (layer.make)
        {
            case "noise":
                foreach (ref float sample in sound)
                    sample = random.NextSingle() * 2 - 1;
                break;
            case "crackle":
                for (int i = 0; i < sound.Length; i++)
                    if (random.NextSingle() < pitch[i] / Synthesiser.Rate)
                        sound[i] = (random.NextSingle() * 2 - 1) * 4;
                break;
            case "string":
                Pluck(sound, pitch[0], layer.fade, random);
                break;
            case "voice":
                Speak(sound, layer, pitch, throat, random);
                break;
            case { } struck when _materials.TryGetValue(struck, out var rings):
                foreach ((double ratio, double length, double gain) in rings)
                    Ring(sound, pitch[0] * ratio * (1 + 0.002 * random.NextSingle()), layer.fade * length, gain);
                break;
            default:
                Turn(sound, layer, pitch, random);
                break;
        }
    }

    /// <summary>One partial, which dies away within the given seconds.</summary>
    static void Ring(Span<float> sound, double frequency, double seconds, double gain)
    {
        if (frequency > 18000)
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

    static void Pluck(Span<float> sound, double frequency, double seconds, Random random)
    {
        double period = Synthesiser.Rate / frequency - 0.35;
        int length = (int)(period - 0.1);
        float rest = (float)(period - length),
            bend = (1 - rest) / (1 + rest);
        float keep = (float)Math.Pow(10, -3 / (seconds * frequency));
        var line = new float[length];
        float soft = 0,
            mean = 0;
        // A softened pluck, without the part that only shifts the string.
        for (int i = 0; i < length; i++)
        {
            soft += 0.45f * (random.NextSingle() * 2 - 1 - soft);
            line[i] = soft;
            mean += soft / length;
        }
        for (int i = 0; i < length; i++)
            line[i] -= mean;
        float last = 0,
            passed = 0,
            passedIn = 0;
        for (int i = 0; i < sound.Length; i++)
        {
            int place = i % length;
            float now = line[place];
            sound[i] = now * 2.5f;
            float dull = 0.65f * now + 0.35f * last;
            last = now;
            passed = bend * (dull - passed) + passedIn;
            passedIn = dull;
            line[place] = passed * keep;
        }
    }

    static void Turn(Span<float> sound, Layer layer, float[] pitch, Random random)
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
                double value = layer.make switch
                {
                    "saw" => 2 * phase - 1 - Smooth(phase, step),
                    "square" => (phase < 0.5 ? 1 : -1) + Smooth(phase, step) - Smooth((phase + 0.5) % 1, step),
                    "triangle" => 4 * Math.Abs(phase - 0.5) - 1,
                    _ when bite is not null => Math.Sin(2 * Math.PI * phase + bite[i] * Math.Sin(2 * Math.PI * bender)),
                    _ => Math.Sin(2 * Math.PI * phase),
                };
                sound[i] += (float)value / copies;
            }
        }
    }

    /// <summary>Rounds the jump of a saw or square, which would otherwise ring at wrong pitches.</summary>
    static double Smooth(double phase, double step)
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

    static void Speak(Span<float> sound, Layer layer, float[] pitch, Throat throat, Random random)
    {
        float[][] mouths = [.. layer.vowels.Split(' ').Select(vowel => _mouths[vowel == "own" ? throat.vowel : vowel])];
        var resonances = new Filter[4];
        double phase = 0;
        float soft = 0,
            strength = 1,
            wander = 1;
        bool odd = false;
        for (int i = 0; i < sound.Length; i++)
        {
            if (i % 32 == 0)
            {
                float at = (mouths.Length - 1) * (float)i / sound.Length;
                int from = (int)at,
                    to = Math.Min(from + 1, mouths.Length - 1);
                for (int r = 0; r < 4; r++)
                {
                    float frequency = float.Lerp(mouths[from][r], mouths[to][r], at - from) / throat.size;
                    resonances[r].Tune(frequency, frequency / _mouthWidths[r] * 0.8f);
                }
                wander += 0.1f * (1 + (random.NextSingle() - 0.5f) * (0.03f + 0.25f * throat.rough) - wander);
            }
            double step = pitch[i] * wander / Synthesiser.Rate;
            phase += step;
            if (phase >= 1)
            {
                phase -= 1;
                odd = !odd;
                // A rough throat lets every second beat through weakly, which sounds an octave lower.
                strength = 1 - throat.rough * ((odd ? 0.6f : 0) + 0.4f * random.NextSingle());
            }
            soft += 0.35f * ((float)(2 * phase - 1 - Smooth(phase, step)) * strength - soft);
            float air = (random.NextSingle() * 2 - 1) * throat.breath * (phase < 0.5 ? 1 : 0.4f);
            float source = soft * (1 - 0.6f * throat.breath) + air,
                said = 0;
            for (int r = 0; r < 4; r++)
                said += resonances[r].Next(source).Band * _mouthGains[r];
            sound[i] = said;
        }
    }
}
