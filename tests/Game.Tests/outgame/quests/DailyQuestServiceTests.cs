/*
 * Calls the daily quest service directly, and checks its answers together with the gems that
 * arrive. Both tests read the quests and complete them before claiming; the base class supplies
 * these steps and the expected sums.
 */
using OutGame.Backend;
using Xunit;

/// <summary>Claims without the queue.</summary>
public sealed class DailyQuestServiceTests : QuestGame
{
    [Fact]
    public void One_reward_then_all_and_the_chest_reach_the_purse_once()
    {
        Read();
        DoAll();
        string first = Quests.SelectedQuests[0];
        List<QuestProgressSyncEntryFb> done = Quests.BuildClaimAllProgressSyncSnapshot(Quests.SelectedQuests);
        DailyQuestService.ClaimResponse one = Driver.Ask(_ =>
            DailyQuestService.ClaimDailyQuestRewardAsync(first, done)
        );
        Assert.Equal((true, first, GemsAtFirst + GiftOf(first)), (one.ok, one.questId, Gems));
        DailyQuestService.ClaimAllResponse all = Driver.Ask(_ =>
            DailyQuestService.ClaimAllDailyQuestRewardsAsync(done)
        );
        // Four are left, because the first quest was already claimed alone and isn't paid again.
        Assert.Equal((true, 4), (all.ok, all.claimedQuests.Count));
        Assert.True(Driver.Ask(_ => DailyQuestService.ClaimMilestoneRewardAsync(done)).ok);
        Assert.Equal(GemsAtEnd, Gems);
        // The chest is claimed a second time, and the purse must stay as it was.
        DailyQuestService.ClaimMilestoneRewardAsync(null);
        Settle();
        Assert.Equal(GemsAtEnd, Gems);
    }

    [Fact]
    public void Without_a_server_a_claim_says_why_and_pays_nothing()
    {
        Read();
        DoAll();
        Driver.Server.IsCut = true;
        DailyQuestService.ClaimAllResponse answer = Driver.Ask(_ =>
            DailyQuestService.ClaimAllDailyQuestRewardsAsync(null)
        );
        Assert.Equal((false, true, GemsAtFirst), (answer.ok, answer.reason.Length > 0, Gems));
        Assert.False(Driver.Ask(_ => DailyQuestService.ReportQuestProgressAsync(Kill, 1)));
        Driver.Server.IsCut = false;
        // The same report that failed during the cut succeeds once the line is back, so the
        // failure leaves nothing blocked.
        Assert.True(Driver.Ask(_ => DailyQuestService.ReportQuestProgressAsync(Kill, 1)));
    }
}
