/// <summary>A filter whose frequency can move quickly without clicks.</summary>
struct Filter
{
    float _first,
        _second,
        _g,
        _k,
        _a;

    public void Tune(double frequency, double narrow)
    {
        _g = (float)Math.Tan(Math.PI * Math.Clamp(frequency, 15, Synthesiser.Rate * 0.45) / Synthesiser.Rate);
        _k = (float)(1 / narrow);
        _a = 1 / (1 + _g * (_g + _k));
    }

    public (float Low, float Band, float High) Next(float sample)
    {
        float high = (sample - (_g + _k) * _first - _second) * _a;
        float band = _g * high + _first;
        float low = _g * band + _second;
        _first = _g * high + band;
        _second = _g * band + low;
        return (low, band * _k, high);
    }

    public enum Pass
    {
        Low,
        Band,
        High,
    }

    public static void Run(Span<float> sound, Curve? frequency, Pass pass, double narrow)
    {
        if (frequency is null)
            return;
        float[] frequencies = frequency.Over(sound.Length);
        Filter filter = default;
        for (int i = 0; i < sound.Length; i++)
        {
            if (i % 16 == 0)
                filter.Tune(frequencies[i], narrow);
            (float low, float band, float high) = filter.Next(sound[i]);
            sound[i] = pass switch
            {
                Pass.Low => low,
                Pass.Band => band,
                _ => high,
            };
        }
    }
}
