namespace Server;

/// <summary>
/// Limits what a device may claim to have found. A device may be offline for a week and then report everything at once,
/// so the moment of a gain doesn't matter. Instead, each rule in the content says how much there was to find in total
/// until now, for example for each floor played, each day, or each payment, and this record counts how much of that was
/// taken.
/// </summary>
sealed class Gains
{
    /// <summary>
    /// The most different items that are counted. The game has far fewer; the limit keeps this record small, since
    /// every request reads it.
    /// </summary>
    const int MostKinds = 300;

    /// <summary>The day of the account's first gain, counted from 1970; -1 before that.</summary>
    public long firstDay = -1;

    /// <summary>The day of the last gain, counted in the same way.</summary>
    public long lastDay;

    /// <summary>How much was taken, by rule and item.</summary>
    public Dictionary<string, long> taken = [];

    /// <summary>Payments that may still be refunded or turned into something else, by item and reason.</summary>
    public Dictionary<string, long> paid = [];

    /// <summary>Counts a gain, if the rules allow it.</summary>
    /// <param name="what">The name of the item.</param>
    /// <param name="reason">The reason that the game gives.</param>
    public static bool TryTake(Account account, string what, int amount, string reason)
    {
        if (Cheats.IsOne(reason, account.Wish))
            return account.IsDeveloper;
        if (account.Economy.gains.Find(rule => rule.Fits(what, reason)) is not { } rule)
            return false;
        Gains gains = Of(account);
        if (gains.taken.Count >= MostKinds && !gains.taken.ContainsKey(Name(rule, what)))
            return false;
        if (rule.paidFor.Count > 0 && !gains.TryUse(rule, what, amount))
            return false;
        if (gains.Left(account, rule, what) is not { } left)
            return rule.paidFor.Count > 0;
        if (amount > left)
        {
            // Star seeds are also the reward for a run, which a device may give itself. That comes on top of what is
            // found on the floors.
            bool canBeReward = what == Purse.StarSeed && rule.aFloor > 0;
            if (!canBeReward || !Journey.Of(account).TryTakeReward(account, amount - left))
                return false;
        }
        gains.taken[Name(rule, what)] = gains.TakenOf(account, rule, what) + Math.Min(amount, left);
        return true;
    }

    /// <summary>Notes a payment, if a rule lets the player have something for it later.</summary>
    public static void Spent(Account account, string what, long amount, string reason)
    {
        // Only stores payments that a rule refers to. Otherwise a request could fill the disk with invented reasons.
        if (!account.Economy.gains.Exists(AsksForIt))
            return;
        Dictionary<string, long> paid = Of(account).paid;
        paid[$"{what}/{reason}"] = paid.GetValueOrDefault($"{what}/{reason}") + amount;

        bool AsksForIt(GainRule rule)
        {
            string with = rule.paidWith.Length > 0 ? rule.paidWith : rule.what;
            return rule.paidFor.Contains(reason) && (with.Length == 0 || with == what);
        }
    }

    /// <summary>
    /// Whether the player would receive anything for a payment. If the limit is reached already, the payment is
    /// refused.
    /// </summary>
    /// <param name="reason">The reason for the payment.</param>
    public static bool IsWorthPaying(Account account, string with, long amount, string reason)
    {
        if (account.Economy.gains.Find(rule => rule.paidWith == with && rule.paidFor.Contains(reason)) is not { } rule)
            return true;
        Gains gains = Of(account);
        return gains.Left(account, rule, rule.what) is not { } left
            || (gains.paid.GetValueOrDefault($"{with}/{reason}") + amount) / rule.price * rule.gives <= left;
    }

    static Gains Of(Account account)
    {
        Gains gains = account.Get<Gains>();
        long today = DayOf(account);
        if (gains.firstDay < 0)
            gains.firstDay = today;
        // The clock was ahead and is right again. The first day moves back by the same number of days, so that what was
        // taken still fits into the time since then.
        if (gains.lastDay > today)
            gains.firstDay -= gains.lastDay - today;
        gains.lastDay = today;
        return gains;
    }

    static long DayOf(Account account) => GameDays.EndOf(account.NowMs) / GameDays.DayMs;

    static string Name(GainRule rule, string what) => $"{rule.reasons.FirstOrDefault() ?? "found"}/{what}";

    /// <summary>How much can still be taken; null if there is no limit.</summary>
    long? Left(Account account, GainRule rule, string what) =>
        MostOf(account, rule, what) is { } most ? Math.Max(0, most - TakenOf(account, rule, what)) : null;

    /// <summary>How much there was to find until now; null if the rule sets no limit.</summary>
    long? MostOf(Account account, GainRule rule, string what)
    {
        if (rule.aDay > 0)
            return rule.aDay * DaysOf(account);
        if (rule.aFloor > 0)
            return rule.aFloor * Journey.Of(account).FloorsSeen(account);
        if (rule.ofMine)
            return Mine.MostFound(account, what);
        return rule.ever > 0 ? rule.ever : null;
    }

    /// <summary>
    /// How much was taken. Daily gains that the player didn't take in time are lost, so they count as taken.
    /// </summary>
    long TakenOf(Account account, GainRule rule, string what) =>
        Math.Max(
            taken.GetValueOrDefault(Name(rule, what)),
            rule.aDay * (DaysOf(account) - account.Economy.longestOfflineDays)
        );

    long DaysOf(Account account) => DayOf(account) - firstDay + 1;

    /// <summary>Uses up earlier payments for a gain that requires them; false if there are too few.</summary>
    bool TryUse(GainRule rule, string what, int amount)
    {
        string with = rule.paidWith.Length > 0 ? rule.paidWith : what;
        long price = (amount + (long)rule.gives - 1) / rule.gives * rule.price;
        if (rule.paidFor.Sum(reason => paid.GetValueOrDefault($"{with}/{reason}")) < price)
            return false;
        foreach (string name in rule.paidFor.Select(reason => $"{with}/{reason}"))
        {
            long used = Math.Min(price, paid.GetValueOrDefault(name));
            price -= used;
            if (used > 0)
                paid[name] -= used;
        }
        return true;
    }
}
