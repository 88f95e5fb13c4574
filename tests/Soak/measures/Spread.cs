/// <summary>The distribution of many measured times, in hundredths of a unit, so that it needs little memory.</summary>
sealed class Spread
{
    readonly long[] _counts = new long[100_000];
    long _all;

    public double Most { get; private set; }

    public void Add(double time)
    {
        _counts[Math.Clamp((int)(time * 100), 0, _counts.Length - 1)]++;
        _all++;
        Most = Math.Max(Most, Math.Round(time, 2));
    }

    public object Summary =>
        new
        {
            median = At(0.5),
            of99In100 = At(0.99),
            most = Most,
        };

    /// <summary>The time that this part of all measurements doesn't exceed: 0.5 gives the median.</summary>
    public double At(double part)
    {
        long wanted = (long)(part * _all),
            passed = 0;
        for (int place = 0; place < _counts.Length; place++)
        {
            passed += _counts[place];
            if (passed > wanted)
                return place / 100.0;
        }
        return Most;
    }

    /// <summary>How many measurements took at least that long.</summary>
    public long Over(int time) => _counts.Skip(time * 100).Sum();
}
