/*
 * Lets one device report progress and claim achievement rewards over a troubled line, through many
 * lives that may end in a power cut. The device, the server and the random numbers are shared by
 * all lives, so what one life leaves behind meets the next. Ask starts a random call, and Compare,
 * in every fifth life before the trouble begins, brings both sides up to date and checks gems,
 * score, claims and progress. The trial fails on any finding, and also if no reward was ever paid.
 */
using System.Text.Json;
using Engine;
using OutGame.Backend;
using Server;

/// <summary>
/// Somebody achieves things and takes his rewards on a line that loses, delays, doubles and refuses, and the power goes
/// at random moments. Each step must be paid once, and both sides must count the same.
/// </summary>
static class AchievementKills
{
    const int LongestLife = 20,
        Gems = 300,
        MoreThanUsual = 100_000;

    /// <summary>
    /// The calls that BadLine may refuse; they are handed to it with each new trouble.
    /// </summary>
    static readonly string[] _refused =
    [
        "gameAchievementClaimTier",
        "gameAchievementClaimAll",
        "gameAchievementReportProgress",
        "gameAchievementGetState",
    ];

    [Trial(
        "--achievement-kills",
        "cuts the power while somebody achieves things and takes his rewards over a bad line, and looks whether "
            + "each step is paid once"
    )]
    public static int Run(int kills = 5, int calls = 300, int seed = 1)
    {
        // The achievements are changed before the server is made, since it is built on this
        // content.
        Content content = ServerContent.Read();
        // As if he had seen all floors there are.
        foreach (Achievement one in content.Get<AchievementList>(AchievementList.ResourceName).achievements)
            one.onAFloor *= MoreThanUsual;
        // One seeded source makes all random choices here and is handed to the device too, so a
        // seed can be used to repeat a trial.
        var (chance, wall, wrong) = (new Random(seed), new RestedClock(), new Findings());
        using var server = new OwnServer(wall, content);
        var device = new Device(chance, wall, server);
        int asked = 0,
            paid = 0;
        // Goes on until both numbers are reached: with 5 kills there are at least six lives, and
        // more if fewer than the wanted calls were asked by then.
        for (int life = 0; life <= kills || asked < calls; life++)
            device.Live("ground", life + 1, driver =>
            {
                device.Enter();
                driver.Find<GameManager>().SetState(GameManager.GameState.Camp);
                AchievementManager achievements = driver.Find<AchievementManager>();
                UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
                device.Finish(purse.InitializeCurrency());
                // Now and then all is calm, and then both must agree.
                if (life % 5 == 0)
                    Compare(driver, achievements, purse);
                // Set only after the comparison, so that the cut can't fall into it.
                device.CutAt(chance.Next(1, 200));
                for (
                    int steps = chance.Next(1, LongestLife * Clock.StepsPerSecond);
                    steps > 0 && device.HasPower;
                    steps--
                )
                {
                    if (steps % 30 == 0)
                        BadLine.Trouble(driver.Server, chance, lost: 6, cut: 8, _refused);
                    if (chance.Next(10) == 0)
                        achievements.UpdateProgress(
                            achievements.All[chance.Next(achievements.All.Count)].counts,
                            chance.Next(1, 50)
                        );
                    if (chance.Next(10) == 0)
                        Ask(achievements);
                    device.Step();
                }
            });
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    kills,
                    asked,
                    paid,
                    wrong = wrong.Count,
                }
            )
        );
        // Without a single paid reward nothing has been tested, so that counts as a failure too.
        return wrong.Count == 0 && paid > 0 ? 0 : 1;

        void Ask(AchievementManager achievements)
        {
            // Counts calls that were started, whether or not they succeed.
            asked++;
            Achievement one = achievements.All[chance.Next(achievements.All.Count)];
            // Of ten numbers, 0 and 1 force a flush, 2 claims with an empty id, 3 to 8 claim a
            // step that is ready or else flush what is pending, and 9 claims a random step that
            // may not be ready.
            Task call = chance.Next(10) switch
            {
                < 2 => achievements.ForceFlushProgressAsync(),
                2 => achievements.ClaimRewardAsync("", 0),
                // Mostly one that waits.
                < 9 => achievements.All.FirstOrDefault(waiting => achievements.GetFocus(waiting).CanClaim) is { } ready
                    ? achievements.ClaimRewardAsync(ready.id, achievements.GetFocus(ready).Step)
                    : achievements.FlushPendingProgressAsync(),
                _ => achievements.ClaimRewardAsync(one.id, achievements.GetFocus(one).Step),
            };
            // The call isn't awaited, so the game steps on and a power cut can hit it midway.
            call.Watch("achievements");
        }

        void Compare(GameDriver driver, AchievementManager achievements, UserCurrencyManager purse)
        {
            driver.Ask(async _ =>
            {
                // Progress is sent first and the balances are fetched after it, so that the device
                // has caught up before its numbers are read.
                await achievements.ForceFlushProgressAsync();
                await purse.SyncBalancesAsync(silent: true);
                return true;
            });
            AchievementStateResponse there = driver.Ask(ct =>
                BackendClients.Achievement.GetStateAsync(new(), forceRefresh: true, ct)
            );
            int gems = device.Balance("StarGem");
            // Adds up the gems of each claimed step as the device's own list values them.
            int worth = there.claimStates.Sum(claim =>
                achievements.All.Single(one => one.id == claim.achievementId).GemsOf(claim.tierOrder)
            );
            // Set and not added, because the server's list already holds the claims of earlier
            // lives.
            paid = there.claimStates.Count;
            // If the claimed steps are worth 10 and 20, there must be 300 + 30 gems and a score of
            // 30. A step paid twice shows as too many gems, and one noted twice as fewer distinct
            // claims than entries.
            wrong.Expect(
                (gems, there.achievementScore) == (Gems + worth, worth)
                    && there.claimStates.DistinctBy(static claim => (claim.achievementId, claim.tierOrder)).Count()
                        == paid,
                $"{gems} gems and a score of {there.achievementScore} on the server, and all steps come to {worth}"
            );
            wrong.Expect(
                (purse.StarGem, achievements.Score) == (gems, worth),
                $"{purse.StarGem} gems and a score of {achievements.Score} on the device, {gems} and {worth} on "
                    + $"the server"
            );
            wrong.Expect(
                there.claimStates.TrueForAll(claim => achievements.IsClaimed(claim.achievementId, claim.tierOrder)),
                "the device doesn't know all that was taken"
            );
            // Goes through the server's entries, so a trigger that the server has no entry for
            // isn't compared.
            foreach (AchievementProgressEntryFb entry in there.progressEntries)
                wrong.Expect(
                    entry.progress == achievements.GetTotalProgress((AchievementTriggerType)entry.triggerType),
                    $"{(AchievementTriggerType)entry.triggerType}: "
                        + $"{achievements.GetTotalProgress((AchievementTriggerType)entry.triggerType)} on the device, "
                        + $"{entry.progress} on the server"
                );
        }
    }
}
