/// <summary>The health of a raid boss, which has more than other numbers can hold.</summary>
public sealed class BorderBlockadeBossHealth
{
    /// <summary>
    /// A score is up to twice the health. With five more digits behind it, it still is a whole number that JSON and
    /// every board can hold, so one below 2^53.
    /// </summary>
    public const long MaxSupportedHp = (1L << 53) / 2 / 100_000;

    public BorderBlockadeBossHealth(long maximum) => Maximum = Current = Checked(maximum);

    public long Maximum { get; private set; }
    public long Current { get; private set; }

    public static long RoundMaximum(double value) =>
        value >= 1 && value <= MaxSupportedHp ? (long)Math.Round(value) : throw Unsupported(value);

    /// <summary>Returns how much was really taken.</summary>
    public long Damage(long amount)
    {
        long taken = Math.Min(Current, Math.Max(0, amount));
        Current -= taken;
        return taken;
    }

    public void Set(long value) => Current = Math.Clamp(value, 0, Maximum);

    public void Heal(long amount) => Set(Current + Math.Clamp(amount, -MaxSupportedHp, MaxSupportedHp));

    /// <summary>
    /// Changes the maximum. The part that is left stays the same, or else a higher maximum heals by its growth.
    /// </summary>
    public void Resize(long maximum, bool preserveRatio)
    {
        Checked(maximum);
        long current = preserveRatio
            ? (long)Math.Round((decimal)Current * maximum / Maximum)
            : Current + Math.Max(0, maximum - Maximum);
        Maximum = maximum;
        Set(current);
    }

    /// <summary>
    /// The damage, plus a bonus for the time that is left: as much again for a fight that took no time.
    /// </summary>
    public static long Score(long damage, long remainingMilliseconds, long timeLimitMilliseconds)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(timeLimitMilliseconds, 1);
        ArgumentOutOfRangeException.ThrowIfNegative(remainingMilliseconds);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(remainingMilliseconds, timeLimitMilliseconds);
        ArgumentOutOfRangeException.ThrowIfNegative(damage);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(damage, MaxSupportedHp);
        return damage + (long)((decimal)damage * remainingMilliseconds / timeLimitMilliseconds);
    }

    static long Checked(long value) => value is >= 1 and <= MaxSupportedHp ? value : throw Unsupported(value);

    static ArgumentOutOfRangeException Unsupported(object value) =>
        new(nameof(value), value, "Unsupported Border Blockade boss HP");
}
