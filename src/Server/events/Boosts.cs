/*
 * Chooses the ModeBoost records whose days include the account's current weekday. Find narrows
 * them to one mode and its largest multiplier, while Tell reports all of them with the bounds of
 * the day. Both start from Now, so they go by the same account.Day.
 */
using System.Globalization;

namespace Server;

/// <summary>Which special modes pay more today. What holds when an entry is paid holds until it ends.</summary>
static class Boosts
{
    /// <summary>The mode's best boost; null for none.</summary>
    public static ModeBoost? Find(Account account, GameModeType mode) =>
        Now(account).Where(boost => boost.mode == mode).MaxBy(static boost => boost.rewardMultiplier);

    [Function("specialDungeonGetRewardBoostStatus")]
    static SpecialDungeonRewardBoostStatusResponse Tell(Account account, SpecialDungeonRewardBoostStatusRequest asked)
    {
        // A boost holds for a whole day, so its start is told as one DayMs before this end.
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
        // The weekday comes from the account's own day key, not from the host's clock.
        DayOfWeek today = DateOnly.ParseExact(account.Day, "yyyy-MM-dd", CultureInfo.InvariantCulture).DayOfWeek;
        return account.Content.All<ModeBoost>().Where(boost => boost.days.Contains(today));
    }
}
