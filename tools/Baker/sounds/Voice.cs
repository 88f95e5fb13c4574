/// <summary>
/// How people speak: the throat buzzes like a saw with some air in it, and the resonances of the mouth make vowels of
/// that.
/// </summary>
static class Voice
{
    /// <summary>How strong the four resonances of every mouth are, and how many hertz wide.</summary>
    static readonly (float Gain, float Width)[] _resonances = [(1, 90), (0.7f, 110), (0.4f, 170), (0.2f, 250)];

    /// <summary>The hertz at which these resonances lie for each vowel.</summary>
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

    public static bool IsVowel(string word) => _mouths.ContainsKey(word);

    public static bool CanSay(string vowels) => vowels.Split(' ').All(static word => word == "own" || IsVowel(word));

    public static void Speak(Span<float> sound, Layer layer, float[] pitch, Throat throat, Random random)
    {
        // A mouth moves so slowly that nobody hears its steps.
        const int SamplesOfStep = 32;
        // How far the pitch strays from its place, and how much further that of a rough throat.
        const float Straying = 0.03f,
            RoughStraying = 0.25f;
        // How much of the way there it goes with each step.
        const float StrayingStep = 0.1f;
        // How much the buzz follows the saw from one sample to the next. Less would be duller.
        const float Brightness = 0.35f;
        float[][] mouths = [.. layer.vowels.Split(' ').Select(vowel => _mouths[vowel == "own" ? throat.vowel : vowel])];
        var resonances = new Filter[_resonances.Length];
        double phase = 0;
        float soft = 0,
            strength = 1,
            wander = 1;
        bool odd = false;
        for (int i = 0; i < sound.Length; i++)
        {
            if (i % SamplesOfStep == 0)
            {
                TuneMouth(resonances, mouths, (mouths.Length - 1) * (float)i / sound.Length, throat.size);
                float stray = (random.NextSingle() - 0.5f) * (Straying + RoughStraying * throat.rough);
                wander += StrayingStep * (1 + stray - wander);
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
            soft += Brightness * ((float)(2 * phase - 1 - Sources.Smooth(phase, step)) * strength - soft);
            float air = (random.NextSingle() * 2 - 1) * throat.breath * (phase < 0.5 ? 1 : 0.4f);
            float source = soft * (1 - 0.6f * throat.breath) + air,
                said = 0;
            for (int r = 0; r < resonances.Length; r++)
                said += resonances[r].Next(source).Band * _resonances[r].Gain;
            sound[i] = said;
        }
    }

    /// <param name="at">Between which of the shapes the mouth is: 1.5 is halfway from the second to the third.</param>
    static void TuneMouth(Span<Filter> resonances, float[][] mouths, float at, float size)
    {
        const float Narrowness = 0.8f;
        int from = (int)at,
            to = Math.Min(from + 1, mouths.Length - 1);
        for (int i = 0; i < resonances.Length; i++)
        {
            float frequency = float.Lerp(mouths[from][i], mouths[to][i], at - from) / size;
            resonances[i].Tune(frequency, frequency / _resonances[i].Width * Narrowness);
        }
    }
}
