using System.Globalization;

namespace Server;

/// <summary>
/// What the player received on earlier days and in earlier seasons. If a wrong clock is corrected, the same day comes
/// again: then the player must neither lose what was left of it nor receive everything twice.
/// </summary>
sealed class PastDays
{
    /// <summary>
    /// How many days are remembered for each kind. Days on which the player received nothing aren't stored.
    /// </summary>
    const int Remembered = 20;

    /// <summary>What was received, by kind and then by day.</summary>
    public Dictionary<string, Dictionary<string, string>> days = [];

    /// <summary>
    /// Switches a record from one day to another: stores what was received on the old day, and returns what is stored
    /// for the new one.
    /// </summary>
    /// <param name="had">What was received on the old day; null for nothing.</param>
    /// <returns>What was received on the new day before; null for nothing.</returns>
    public string? Turn(string what, string from, string to, string? had)
    {
        Dictionary<string, string> known = days.GetValueOrDefault(what) ?? [];
        known.Remove(to, out string? before);
        if (from.Length > 0 && had is not null)
            // The dictionary is built anew so that the oldest day comes first. After a removal, an old one would put
            // the next entry into the gap.
            days[what] = new(known.TakeLast(Remembered - 1)) { [from] = had };
        return before;
    }

    /// <summary>The same for something that is only counted.</summary>
    public int Turn(string what, string from, string to, int had) =>
        int.Parse(
            Turn(what, from, to, had == 0 ? null : had.ToString(CultureInfo.InvariantCulture)) ?? "0",
            CultureInfo.InvariantCulture
        );

    /// <summary>
    /// Pays what was earned by the day on which it began, however late the server hears of it. What that day doesn't
    /// allow any more was earned after midnight, and counts for today.
    /// </summary>
    /// <param name="begunAt">In milliseconds since 1970.</param>
    /// <param name="pay">
    /// Pays what the day of the given moment allows of the given number, and returns how many that were.
    /// </param>
    /// <returns>How many were paid.</returns>
    public static int Pay(Account account, long begunAt, int earned, Func<long, int, int> pay)
    {
        int paid = pay(Math.Min(begunAt, account.NowMs), earned);
        return paid + pay(account.NowMs, earned - paid);
    }

    /// <summary>
    /// For a gift that can be taken once a day, where the record only knows the last day: sets that to today if today's
    /// gift was already taken before the clock was corrected.
    /// </summary>
    public void Recall(string what, ref string last, string today)
    {
        if (last != today && days.GetValueOrDefault(what)?.ContainsKey(today) == true)
            Have(what, ref last, today);
    }

    /// <summary>Notes that the gift was taken today.</summary>
    public void Have(string what, ref string last, string today)
    {
        Turn(what, last, today, "");
        last = today;
    }

    /// <summary>
    /// The same for a gift that may have been taken without a line. The server hears of that days later, and another
    /// device may have had the next ones by then. So it counts for the day on which the player took it, or for the
    /// first one after that of which he has had none.
    /// </summary>
    /// <param name="takenOn">The day that the claim names. Anything but an earlier day counts as today.</param>
    /// <returns>False if he has had them all.</returns>
    public static bool TryHave(Account account, string what, ref string last, string today, string takenOn)
    {
        PastDays past = account.Get<PastDays>();
        string first = takenOn.Length > 0 && string.CompareOrdinal(takenOn, today) < 0 ? takenOn : today;
        for (int ago = account.Economy.longestOfflineDays; ago >= 0; ago--)
        {
            string day = GameDays.KeyAt(GameDays.StartOf(today) - ago * GameDays.DayMs);
            bool wasHad = day == last || past.days.GetValueOrDefault(what)?.ContainsKey(day) == true;
            if (wasHad || string.CompareOrdinal(day, first) < 0)
                continue;
            // If that is an earlier day, Recall finds today's gift again.
            past.Have(what, ref last, day);
            return true;
        }
        return false;
    }
}
