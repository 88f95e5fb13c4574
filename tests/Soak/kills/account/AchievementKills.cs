/*
 * Runs one player through many short games on one device and checks the achievement rewards
 * against the server's own list of claims. Each life signs in and loads the purse; the first life,
 * each fifth one after it and the last compare both sides, and all but the last then play until
 * the power or the time runs out. While playing, progress, claims and line trouble are mixed at
 * random, and calls aren't awaited, so a cut can hit them half done. The request count carries
 * over from life to life and decides when the trial may end.
 */
using Engine;
using OutGame.Backend;

/// <summary>
/// A player earns achievements and takes their rewards over a bad line, and the power fails at random moments. Each
/// step must be paid once, and device and server must count the same.
/// </summary>
sealed class AchievementKills(int kills, int calls, int seed) : PowerCuts(kills, seed)
{
    /// <summary>
    /// Gems is the balance that Compare assumes before any reward.
    /// </summary>
    const int LongestLifeSeconds = 20,
        Gems = 300,
        MoreThanUsual = 100_000;

    static readonly string[] _refused =
    [
        "gameAchievementClaimTier",
        "gameAchievementClaimAll",
        "gameAchievementReportProgress",
        "gameAchievementGetState",
    ];

    /// <summary>
    /// Requests add up over all lives, while the paid steps are read anew from the server at each
    /// comparison.
    /// </summary>
    int _asked,
        _paid;

    [Trial(
        "--achievement-kills",
        "cuts the power while a player earns achievements and takes their rewards over a bad line, and checks "
            + "that each step is paid once"
    )]
    public static int Run(int kills = 5, int calls = 300, int seed = 1) =>
        new AchievementKills(kills, calls, seed).Try();

    protected override object Figures => new { asked = _asked, paid = _paid };
    /// <summary>
    /// With the defaults, lives go on after the fifth kill until 300 requests were made, unless
    /// something went wrong.
    /// </summary>
    protected override bool HasDoneEnough => _asked >= calls;
    protected override bool IsCompared => Life % 5 == 0;

    protected override void Prepare(Content content)
    {
        // The server believes only so much progress for each floor of a run. Nobody plays runs here, so it has to
        // believe more.
        foreach (Achievement one in content.Get<AchievementList>(AchievementList.ResourceName).achievements)
            one.onAFloor *= MoreThanUsual;
    }

    protected override void Begin(GameDriver driver)
    {
        base.Begin(driver);
        // The scene is only an empty room, so the camp has to be set by hand.
        driver.Find<GameManager>().SetState(GameManager.GameState.Camp);
        Device.Finish(driver.Find<UserCurrencyManager>().InitializeCurrency());
    }

    protected override void Play(GameDriver driver)
    {
        AchievementManager achievements = driver.Find<AchievementManager>();
        // The power fails at one of the next 1 to 199 changes of the disk, or at the end of play
        // if fewer happen.
        Device.CutAt(Chance.Next(1, 200));
        Device.Use(LongestLifeSeconds, () =>
        {
            if (Chance.Next(30) == 0)
                BadLine.Trouble(driver.Server, Chance, lost: 6, cut: 8, _refused);
            if (Chance.Next(10) == 0)
                achievements.UpdateProgress(
                    achievements.All[Chance.Next(achievements.All.Count)].counts,
                    Chance.Next(1, 50)
                );
            if (Chance.Next(10) == 0)
                Ask(achievements);
        });
    }

    protected override void Compare(GameDriver driver)
    {
        AchievementManager achievements = driver.Find<AchievementManager>();
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        // Progress still waiting on the device must be sent first, or the two sides would differ
        // without any fault.
        driver.Ask(async _ =>
        {
            await achievements.ForceFlushProgressAsync();
            await purse.SyncBalancesAsync(silent: true);
        });
        AchievementStateResponse there = driver.Ask(ct =>
            BackendClients.Achievement.GetStateAsync(new(), forceRefresh: true, ct)
        );
        int gems = Device.Balance("StarGem");
        // If the claimed steps are worth 10 and 20 gems, the server must show 330 gems and a score
        // of 30.
        int worth = there.claimStates.Sum(claim =>
            achievements.All.Single(one => one.id == claim.achievementId).GemsOf(claim.tierOrder)
        );
        _paid = there.claimStates.Count;
        // Early comparisons may come before the first claim, so only the last life demands one.
        Wrong.Expect(_paid > 0 || !IsLast, "no step was ever paid");
        // A step listed twice would raise the worth as well, and the sums could still agree; only
        // the count of distinct steps reveals it.
        Wrong.Expect(
            (gems, there.achievementScore) == (Gems + worth, worth)
                && there.claimStates.DistinctBy(static claim => (claim.achievementId, claim.tierOrder)).Count()
                    == _paid,
            $"{gems} gems and a score of {there.achievementScore} on the server, and all steps come to {worth}"
        );
        Wrong.Expect(
            (purse.StarGem, achievements.Score) == (gems, worth),
            $"{purse.StarGem} gems and a score of {achievements.Score} on the device, {gems} and {worth} on "
                + "the server"
        );
        Wrong.Expect(
            there.claimStates.TrueForAll(claim => achievements.IsClaimed(claim.achievementId, claim.tierOrder)),
            "the device doesn't know all that was taken"
        );
        foreach (AchievementProgressEntryFb entry in there.progressEntries)
            Wrong.Expect(
                entry.progress == achievements.GetTotalProgress((AchievementTriggerType)entry.triggerType),
                $"{(AchievementTriggerType)entry.triggerType}: "
                    + $"{achievements.GetTotalProgress((AchievementTriggerType)entry.triggerType)} on the device, "
                    + $"{entry.progress} on the server"
            );
    }

    void Ask(AchievementManager achievements)
    {
        _asked++;
        // Of ten draws, 0 and 1 send progress, 2 is refused, 3 to 8 claim a ready reward or else
        // send progress, and 9 claims from any achievement, ready or not.
        Task call = Chance.Next(10) switch
        {
            < 2 => achievements.ForceFlushProgressAsync(),
            // No achievement has this name: the server must refuse it.
            2 => achievements.ClaimRewardAsync("", 0),
            // Mostly he takes a reward that is ready.
            < 9 => achievements.All.FirstOrDefault(waiting => achievements.GetFocus(waiting).CanClaim) is { } ready
                ? Claim(achievements, ready)
                : achievements.FlushPendingProgressAsync(),
            _ => Claim(achievements, achievements.All[Chance.Next(achievements.All.Count)]),
        };
        call.Watch("achievements");
    }

    static Task Claim(AchievementManager achievements, Achievement one) =>
        achievements.ClaimRewardAsync(one.id, achievements.GetFocus(one).Step);
}
