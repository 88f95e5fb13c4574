/*
 * Brings a player forward both in the game and on a server of its own, then compares the totals
 * that the two hold for each achievement trigger. The player signs in, clears stages, upgrades a
 * stat and spends satiety, and then the game tells what it has counted. The server is asked for
 * its state after that, so a difference means that the two count by different rules.
 */
using Engine;
using OutGame.Backend;
using Xunit;

public sealed class AchievedTotalsTests
{
    /// <summary>Otherwise the player would see a reward that isn't paid, or never see one that waits for him.</summary>
    [Fact]
    public void Game_and_server_count_alike_for_a_player_who_has_come_far()
    {
        Content content = SteadyContent.Read();
        content.Get<Economy>(Economy.ResourceName).newAccount["StarSeed"] = 1000;
        using GameDriver driver = GameDriver.Start(server: new OwnServer(content: content, isForDevelopers: true));
        driver.SignInWithPurse();
        AchievementManager achievements = driver.Find<AchievementManager>();

        int last = CampaignProgressService.LegacyChapterOneNormalLastStageIndex;
        // The server and the game each keep their own highest stage, so both are set to the same
        // one.
        driver.Ask(ct => BackendClients.Save.SetHighestNormalStageClearedForDevCheatAsync(last, ct));
        CampaignProgressService.ApplyConfirmedHighestNormalStageCleared(last);
        Assert.True(driver.Ask(_ => driver.Find<AstraManager>().TryUpgradeStatAsync(AstraStatType.Attack)));
        Assert.True(
            driver
                .Find<UserCurrencyManager>()
                .TrySpendSatietyLocalFirstForRun(RunEntry.Price, (int)PlayerType.Warrior, "run", false, 1, 1)
        );
        driver.TellAll();

        AchievementStateResponse told = driver.Ask(static ct =>
            BackendClients.Achievement.GetStateAsync(null, true, ct)
        );
        // The order counts too: the server's entries must come in the order of the game's own
        // list.
        Assert.Equal(
            told.progressEntries.Select(static entry => ((AchievementTriggerType)entry.triggerType, entry.progress)),
            achievements.All.Select(one => (one.counts, achievements.GetTotalProgress(one.counts)))
        );
        // Where both say 0, one may have forgotten to count.
        Assert.Equal(
            "TutorialClear ClearStage ClearChapter OwnHeroCount ReachAstraLevel UseSatietyTotal",
            string.Join(
                ' ',
                told.progressEntries.Where(static entry => entry.progress > 0)
                    .Select(static entry => (AchievementTriggerType)entry.triggerType)
            )
        );
    }
}
