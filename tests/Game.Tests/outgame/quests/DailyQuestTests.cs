/*
 * Plays the claiming of daily quest rewards through the popup, on a server whose line and answers
 * the tests can spoil. QuestGame starts the game and lends the helpers; Open comes first, because
 * DoAll can complete only quests that are loaded. A claim shows its result before the server has
 * settled it, so the tests compare the displayed gems (RewardSettlement) soon after a tap and the
 * purse (Gems) after Settle. OpenAndTakeOneByOne leads to the state in which just the chest is
 * left.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;
using Xunit;

public sealed class DailyQuestTests : QuestGame
{
    [Theory]
    [InlineData(LineState.Calm)]
    [InlineData(LineState.Slow)]
    [InlineData(LineState.Twice)]
    [InlineData(LineState.Lost)]
    [InlineData(LineState.Cut)]
    public void All_rewards_and_the_chest_are_the_players_at_one_tap(LineState line)
    {
        DailyQuestUIController popup = Open();
        Assert.Equal(
            (5, "0/5", false),
            (popup.Slots.Count, popup.progressCountText.Value, popup.claimAllButton.isPressable)
        );
        DoAll();
        // The line is spoiled only after the quests have been loaded, so the trouble hits the
        // claim and not the opening of the popup.
        Driver.Server.Behave(line, lost: 2);
        Driver.Run(0.2f);
        Driver.Click(popup.claimAllButton);
        Driver.Run(1);
        // With a cut line no answer can have come by now, so these values must be the game's own
        // forecast of the claim.
        Assert.Equal(
            ("5/5", true, false, GemsAtEnd),
            (
                popup.progressCountText.Value,
                Quests.MilestoneClaimed,
                popup.claimAllButton.isPressable,
                RewardSettlement.GetDisplayStarGem()
            )
        );
        // Quests that are read anew meanwhile don't offer their rewards again.
        Quests.SyncAsync();
        Driver.Run(3);
        Assert.Equal((0, false), (Quests.GetClaimableQuests().Count, Quests.CanClaimMilestone()));
        // From here the server can be reached in each case. The purse must end at the sum shown
        // before, so a request that went out twice is still paid once.
        Driver.Server.IsCut = false;
        Settle();
        Assert.Equal(
            (GemsAtEnd, GemsAtEnd, 5),
            (Gems, RewardSettlement.GetDisplayStarGem(), Quests.ClaimedSelectedQuestCount)
        );
    }

    /// <summary>
    /// Both devices send the same key, so the server repeats its first answer, in which the reward is listed.
    /// </summary>
    [Fact]
    public void What_was_taken_on_another_device_is_not_shown_as_a_reward()
    {
        DailyQuestUIController popup = Open();
        DoAll();
        Driver.Run(0.2f);
        string quest = popup.Slots[0].questId;
        // Plays the other device with a direct call that passes by the popup. The key must be
        // built just as the popup builds it, or the server would take the tap below for a new
        // claim. The progress goes along because the server hasn't heard of it yet.
        Driver.Ask(ct =>
            BackendClients.Quest.ClaimRewardAsync(
                new()
                {
                    questId = quest,
                    idempotencyKey = $"claim:questSingle:{Quests.CurrentDailyId}:{quest}",
                    progressEntries = Quests.BuildClaimProgressSyncSnapshot(quest),
                },
                ct
            )
        );
        Driver.Click(Driver.RowOf<DailyQuestSlot>(popup.slotContainer, 0).claimButton);
        Driver.Run(2);
        Assert.Equal((false, true), (Popups.Get<RewardPopup>().IsOpen, Quests.ClaimedQuests.Contains(quest)));
        // The taken quest has left the first row, so the same row now offers another one, whose
        // reward does open the popup.
        Driver.Click(Driver.RowOf<DailyQuestSlot>(popup.slotContainer, 0).claimButton);
        Driver.Run(2);
        Assert.True(Popups.Get<RewardPopup>().IsOpen);
    }

    [Fact]
    public void What_neither_disk_nor_server_takes_can_be_taken_again()
    {
        DailyQuestUIController popup = Open();
        DoAll();
        Driver.Run(0.5f);
        // Lets the writes that are still due reach the disk first, so the failure below hits what
        // the claim wants to write.
        Driver.FinishSaving();
        Disk.CallsLeft = 0;
        Driver.Server.Refuse("questClaimAll");
        Driver.Click(popup.claimAllButton);
        Driver.Run(5);
        Assert.Equal(
            (0, true, GemsAtFirst, false),
            (Quests.ClaimedSelectedQuestCount, popup.claimAllButton.isPressable, Gems, Popups.Get<RewardPopup>().IsOpen)
        );
        Disk.CallsLeft = int.MaxValue;
        Driver.Server.IsRefusing = false;
        Driver.Click(popup.claimAllButton);
        Settle();
        Assert.Equal((5, GemsAtEnd), (Quests.ClaimedSelectedQuestCount, Gems));
        // A disk that takes nothing may leave save errors, but no others. They are expected here,
        // so they are removed from the log once checked.
        Assert.All(Driver.Log.Errors, static error =>
            Assert.StartsWith("[save] Save failed", error, StringComparison.Ordinal)
        );
        Driver.Log.Errors.Clear();
    }

    [Fact]
    public void One_by_one_the_fifth_opens_the_chest()
    {
        DailyQuestUIController popup = OpenAndTakeOneByOne();
        Driver.Server.IsCut = true;
        Driver.Click(popup.milestoneRewardButton);
        Driver.Run(1);
        // The claim waits for the line, but the chest counts as taken.
        Assert.Equal((false, 0), (Quests.CanClaimMilestone(), Quests.GetClaimAllRewardPreviewEntries().Count));
        Driver.Server.IsCut = false;
        Settle();
        // The second value is asked from the server with a forced refresh, so it can't be the mark
        // that the game set by itself.
        Assert.Equal(
            (GemsAtEnd, true),
            (
                Gems,
                Driver.Ask(static _ => DailyQuestService.GetDailyQuestStatusAsync(forceRefresh: true)).milestoneClaimed
            )
        );
    }

    [Fact]
    public void The_button_for_all_opens_the_chest_alone_and_shows_what_lay_in_it()
    {
        DailyQuestUIController popup = OpenAndTakeOneByOne();
        // All five quests are taken already, so the button has only the chest to claim and must
        // still work for it.
        Driver.Click(popup.claimAllButton);
        Driver.Run(2);
        Assert.Equal((true, true), (Popups.Get<RewardPopup>().IsOpen, Quests.MilestoneClaimed));
        Settle();
        Assert.Equal(GemsAtEnd, Gems);
    }

    [Fact]
    public void A_claim_is_seen_before_its_rewards_open()
    {
        DailyQuestUIController popup = Open();
        DoAll();
        popup.OnQuestClaimRequested(Kill);
        Driver.Run(0.5f);
        // After half a second the count has moved while the rewards are still shut. They must open
        // within one more second.
        Assert.Equal((false, "1/5"), (Popups.Get<RewardPopup>().IsOpen, popup.progressCountText.Value));
        Driver.StepUntil(static () => Popups.Get<RewardPopup>().IsOpen, maxSeconds: 1);
    }

    [Fact]
    public void A_refused_reward_can_be_taken_again()
    {
        DailyQuestUIController popup = Open();
        Quests.ReportProgress(DailyQuestType.KillMonster, 40);
        Driver.Run(0.5f);
        Driver.Server.Refuse("questClaimReward");
        popup.OnQuestClaimRequested(Kill);
        // The quest is closed to a second claim in the same step, before any answer. The refusal
        // then opens it again and takes the gems off the display.
        Assert.False(Quests.CanClaimQuest(Kill));
        Settle();
        Assert.Equal((true, GemsAtFirst), (Quests.CanClaimQuest(Kill), RewardSettlement.GetDisplayStarGem()));
        Driver.Server.IsRefusing = false;
        // Closes a reward popup if the first attempt opened one, so that both attempts start
        // alike.
        CloseGifts();
        popup.OnQuestClaimRequested(Kill);
        Settle();
        Assert.Equal((false, GemsAtFirst + GiftOf(Kill)), (Quests.CanClaimQuest(Kill), Gems));
    }

    /// <summary>Takes the rewards of all five quests, and leaves the chest.</summary>
    DailyQuestUIController OpenAndTakeOneByOne()
    {
        DailyQuestUIController popup = Open();
        DoAll();
        Driver.Run(0.2f);
        // Row 0 serves all five rounds, since a taken quest moves out of it. The chest is checked
        // before each round, so four taken quests must not open it.
        for (int taken = 0; taken < 5; taken++)
        {
            Assert.False(popup.milestoneRewardButton.isPressable);
            Driver.Click(Driver.RowOf<DailyQuestSlot>(popup.slotContainer, 0).claimButton);
            Driver.Run(1);
            CloseGifts();
        }
        return popup;
    }
}
