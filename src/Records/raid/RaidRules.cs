using System.Globalization;

/// <summary>When raids take place, and what they pay. One season follows the other without a gap.</summary>
[Folder("raid")]
public sealed class RaidRules : ContentRecord, IChecked
{
    public const string ResourceName = "rules";

    /// <summary>Nobody brings more heroes than this to a fight.</summary>
    public const int PartySize = 3;

    const string DayForm = "yyyy-MM-dd";

    /// <summary>The day on which the first season begins, as the game counts days.</summary>
    public string firstDay = "";
    public int seasonDays = 30;

    public ItemIDType coin;

    /// <summary>
    /// What a victory pays, times the difficulty. A defeat pays the part of it that the boss has lost of his health.
    /// </summary>
    public int coinsForVictory = 20;

    /// <summary>The most that all fights of a day pay together.</summary>
    public int coinsADay = 200;
    public int dailyBonus = 30;

    /// <summary>Once a season, for having fought.</summary>
    public int participationBonus = 100;

    public int CoinsAt(BorderBlockadeDifficulty difficulty) => coinsForVictory * (int)difficulty;

    /// <summary>When the first season begins.</summary>
    public DateTimeOffset Begin => DateTimeOffset.FromUnixTimeMilliseconds(GameDays.StartOf(firstDay));

    /// <summary>
    /// The season of that moment, counted from 1, with its end and the year in which it began. Null before the first.
    /// </summary>
    public (int Number, int Year, long EndsAtMs)? At(long nowMs)
    {
        long begin = Begin.ToUnixTimeMilliseconds(),
            length = seasonDays * GameDays.DayMs;
        if (nowMs < begin)
            return null;
        long passed = (nowMs - begin) / length;
        return (
            (int)passed + 1,
            Begin.AddMinutes(GameDays.OffsetMinutes).AddDays(passed * seasonDays).Year,
            begin + (passed + 1) * length
        );
    }

    /// <summary>
    /// The highest difficulty that is open: each victory opens the next one, and the two easiest are open from the
    /// beginning.
    /// </summary>
    /// <param name="cleared">The highest that was won; 0 for none.</param>
    /// <param name="hardest">The highest of the season.</param>
    public static int HighestOpen(int cleared, int hardest) => Math.Min(Math.Max(cleared, 1) + 1, hardest);

    public void Check(ContentCheck check)
    {
        check.That(
            DateOnly.TryParseExact(firstDay, DayForm, CultureInfo.InvariantCulture, DateTimeStyles.None, out _),
            firstDay
        );
        check.That(seasonDays > 0, seasonDays);
        check.That(coin != default, coin);
        check.That(coinsForVictory > 0, coinsForVictory);
        check.That(coinsADay > 0, coinsADay);
    }
}
