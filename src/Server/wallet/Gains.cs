namespace Server;

/// <summary>
/// Decides how much a device may say that it has found. It may have played for a week without a line and tell all at
/// once, so what counts is how much there was to find until now, and not when it was found.
/// </summary>
sealed class Gains
{
    /// <summary>
    /// The game has far fewer kinds of things. The limit keeps the record small, since each request reads it.
    /// </summary>
    const int MostKinds = 300;

    /// <summary>The first day, counted from 1970.</summary>
    public long firstDay = -1;

    /// <summary>The newest day on which something was taken.</summary>
    public long lastDay;

    /// <summary>How much was taken, by rule and thing.</summary>
    public Dictionary<string, long> taken = [];

    /// <summary>
    /// How much was paid that may still be given back, or become something else; by thing and reason.
    /// </summary>
    public Dictionary<string, long> paid = [];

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
            // A run's own reward may come from the device too, and is more than what lies on its floors.
            bool canBeReward = what == Purse.StarSeed && rule.aFloor > 0;
            if (!canBeReward || !Journey.Of(account).TryTakeReward(account, amount - left))
                return false;
        }
        gains.taken[Name(rule, what)] = gains.TakenOf(account, rule, what) + Math.Min(amount, left);
        return true;
    }

    public static void Spent(Account account, string what, long amount, string reason)
    {
        // Only payments that some rule asks for are kept, or a liar could fill the disk with reasons.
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

    /// <summary>Whether a payment brings anything: nobody pays for what he would not get.</summary>
    /// <param name="reason">What the payment is for.</param>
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
        // The clock was ahead. What was taken counts from the first day on, so there must stay as many days as there
        // were then.
        if (gains.lastDay > today)
            gains.firstDay -= gains.lastDay - today;
        gains.lastDay = today;
        return gains;
    }

    static long DayOf(Account account) => GameDays.EndOf(account.NowMs) / GameDays.DayMs;

    static string Name(GainRule rule, string what) => $"{rule.reasons.FirstOrDefault() ?? "found"}/{what}";

    /// <summary>How much may still be taken; null without a limit.</summary>
    long? Left(Account account, GainRule rule, string what)
    {
        long? most = null;
        if (rule.ever > 0)
            most = rule.ever;
        if (rule.ofMine)
            most = Mine.MostFound(account, what);
        if (rule.aFloor > 0)
            most = rule.aFloor * Journey.Of(account).FloorsSeen(account);
        if (rule.aDay > 0)
            most = rule.aDay * DaysOf(account);
        return most is { } all ? Math.Max(0, all - TakenOf(account, rule, what)) : null;
    }

    /// <summary>How much was taken. Of a daily gain, what nobody took in time counts too: it is gone.</summary>
    long TakenOf(Account account, GainRule rule, string what) =>
        Math.Max(
            taken.GetValueOrDefault(Name(rule, what)),
            rule.aDay * (DaysOf(account) - account.Economy.longestOfflineDays)
        );

    long DaysOf(Account account) => DayOf(account) - firstDay + 1;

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
