/// <summary>
/// Splits an amount that isn't negative into the signs for which DamageNumberManager then fetches
/// glyphs, from left to right.
/// </summary>
public enum DamageNumberTokenType
{
    Digit = 0,
    DecimalPoint = 1,
    K = 2,
    M = 3,
}

/// <summary>One sign of a damage number.</summary>
public readonly record struct DamageNumberToken(DamageNumberTokenType Type, int Value)
{
    const int ShortNotationThreshold = 10_000,
        MillionNotationThreshold = 10_000_000;

    public static DamageNumberToken DecimalPoint => new(DamageNumberTokenType.DecimalPoint, 0);

    public static DamageNumberToken Digit(int value) => new(DamageNumberTokenType.Digit, value);

    /// <summary>
    /// Large values are cut off after one decimal and never rounded up: no hit looks stronger than it was.
    /// </summary>
    public static void Write(long value, List<DamageNumberToken> into)
    {
        // The larger limit is tested first. Just below it, 9,999,999 still becomes 9999.9K.
        if (value >= MillionNotationThreshold)
            WriteShort(value, 1_000_000, DamageNumberTokenType.M, into);
        else if (value >= ShortNotationThreshold)
            WriteShort(value, 1_000, DamageNumberTokenType.K, into);
        else
            WriteDigits(value, into);
    }

    static void WriteShort(long value, long divisor, DamageNumberTokenType sign, List<DamageNumberToken> into)
    {
        WriteDigits(value / divisor, into);
        // Counts whole tenths of the divisor: 12,345 leaves 345, and 345 / 100 gives 3, so 12.3K.
        // For 10,050 it gives 0, and the point is left out: 10K.
        int decimals = (int)(value % divisor / (divisor / 10));
        if (decimals > 0)
        {
            into.Add(DecimalPoint);
            into.Add(Digit(decimals));
        }
        into.Add(new(sign, 0));
    }

    static void WriteDigits(long value, List<DamageNumberToken> into)
    {
        // Finds the highest place first: 407 starts at 100 and gives 4, 0, 7. Zero stays at place
        // 1 and still writes one digit.
        long place = 1;
        while (value / place >= 10)
            place *= 10;
        for (; place > 0; place /= 10)
            into.Add(Digit((int)(value / place % 10)));
    }
}
