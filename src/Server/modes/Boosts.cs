using System.Globalization;

namespace Server;

/// <summary>
/// Which special modes give higher rewards today. An entry keeps the boost of the moment at which it was paid.
/// </summary>
static class Boosts
{
    /// <summary>
    /// The highest boost of the mode for whoever pays now; null if there is none. What he was promised just before
    /// midnight holds, too.
    /// </summary>
    public static ModeBoost? Find(Account account, GameModeType mode) =>
        On(account, account.Day)
            .Concat(On(account, account.DayOfSending))
            .Where(boost => boost.mode == mode)
            .MaxBy(static boost => boost.rewardMultiplier);

    [Function("specialDungeonGetRewardBoostStatus")]
    static SpecialDungeonRewardBoostStatusResponse Tell(Account account, SpecialDungeonRewardBoostStatusRequest asked)
    {
        long until = GameDays.EndOf(account.NowMs);
        return new()
        {
            ServerTimeUtc = Account.TextOf(account.NowMs),
            Boosts =
            [
                .. On(account, account.Day)
                    .Select(boost => new SpecialDungeonRewardBoostStatusEntry
                    {
                        EventId = boost.Name,
                        Mode = $"{boost.mode}",
                        RewardMultiplier = boost.rewardMultiplier,
                        EffectiveFromUtc = Account.TextOf(until - GameDays.DayMs),
                        EffectiveUntilUtc = Account.TextOf(until),
                    }),
            ],
        };
    }

    static IEnumerable<ModeBoost> On(Account account, string day)
    {
        DayOfWeek named = DateOnly.ParseExact(day, "yyyy-MM-dd", CultureInfo.InvariantCulture).DayOfWeek;
        return account.Content.All<ModeBoost>().Where(boost => boost.days.Contains(named));
    }
}
