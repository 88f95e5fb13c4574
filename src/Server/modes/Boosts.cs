using System.Globalization;

namespace Server;

/// <summary>
/// Which special modes give higher rewards today. An entry keeps the boost of the moment at which it was paid.
/// </summary>
static class Boosts
{
    /// <summary>The highest boost of the mode today; null if there is none.</summary>
    public static ModeBoost? Find(Account account, GameModeType mode) =>
        Now(account).Where(boost => boost.mode == mode).MaxBy(static boost => boost.rewardMultiplier);

    [Function("specialDungeonGetRewardBoostStatus")]
    static SpecialDungeonRewardBoostStatusResponse Tell(Account account, SpecialDungeonRewardBoostStatusRequest asked)
    {
        long until = GameDays.EndOf(account.NowMs);
        return new()
        {
            ServerTimeUtc = Account.TextOf(account.NowMs),
            Boosts =
            [
                .. Now(account)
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

    static IEnumerable<ModeBoost> Now(Account account)
    {
        DayOfWeek today = DateOnly.ParseExact(account.Day, "yyyy-MM-dd", CultureInfo.InvariantCulture).DayOfWeek;
        return account.Content.All<ModeBoost>().Where(boost => boost.days.Contains(today));
    }
}
