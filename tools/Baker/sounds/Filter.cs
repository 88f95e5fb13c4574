/// <summary>
/// A state-variable filter with trapezoidal integrators: its frequency can move quickly without clicks, and it gives
/// low, band and high at once.
/// </summary>
struct Filter
{
    /// <summary>
    /// The filter is tuned once for so many samples. Tuning it for each would be slow, and nobody would hear it.
    /// </summary>
    const int TuningSpan = 16;

    /// <summary>What the two integrators hold.</summary>
    float _first,
        _second;
    float _gain,
        _damping,
        _feedback;

    public void Tune(double frequency, double narrow)
    {
        _gain = (float)Math.Tan(Math.PI * Math.Clamp(frequency, 15, Synthesiser.Rate * 0.45) / Synthesiser.Rate);
        _damping = (float)(1 / narrow);
        _feedback = 1 / (1 + _gain * (_gain + _damping));
    }

    public (float Low, float Band, float High) Next(float sample)
    {
        float high = (sample - (_gain + _damping) * _first - _second) * _feedback;
        float band = _gain * high + _first;
        float low = _gain * band + _second;
        _first = _gain * high + band;
        _second = _gain * band + low;
        return (low, band * _damping, high);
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
            if (i % TuningSpan == 0)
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
