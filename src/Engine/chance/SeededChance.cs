namespace Engine;

/// <summary>
/// The classic subtractive generator. Saved runs depend on its numbers: the same seed must give the same rooms, loot
/// and offers for ever.
/// </summary>
public sealed class SeededChance : IChance
{
    const int Most = int.MaxValue,
        Length = 55,
        Gap = 21;

    // Places 1 to 55; place 0 is never used.
    readonly int[] _seeds = new int[Length + 1];
    int _next,
        _nextOther = Gap;

    public SeededChance(int seed)
    {
        int last = 161803398 - (seed == int.MinValue ? Most : Math.Abs(seed)),
            number = 1;
        _seeds[Length] = last;
        for (int i = 1, place = 0; i < Length; i++)
        {
            place = (place + Gap) % Length;
            _seeds[place] = number;
            number = last - number;
            if (number < 0)
                number += Most;
            last = _seeds[place];
        }
        for (int round = 0; round < 4; round++)
        for (int i = 1; i <= Length; i++)
        {
            _seeds[i] = unchecked(_seeds[i] - _seeds[1 + (i + 30) % Length]);
            if (_seeds[i] < 0)
                _seeds[i] += Most;
        }
    }

    public double NextDouble() => Draw() * (1.0 / Most);

    public float Part() => (float)(Draw() / (double)(Most - 1));

    public int Next(int least, int below)
    {
        long range = (long)below - least;
        if (range <= 0)
            return least;
        if (range <= Most)
            return least + (int)(NextDouble() * range);
        // One draw has too few bits for such a range: a second one gives the sign.
        int number = Draw();
        if (Draw() % 2 == 0)
            number = -number;
        return (int)((long)((number + (Most - 1.0)) / (2u * (uint)Most - 1) * range) + least);
    }

    int Draw()
    {
        if (++_next > Length)
            _next = 1;
        if (++_nextOther > Length)
            _nextOther = 1;
        int number = _seeds[_next] - _seeds[_nextOther];
        if (number == Most)
            number--;
        if (number < 0)
            number += Most;
        return _seeds[_next] = number;
    }
}
