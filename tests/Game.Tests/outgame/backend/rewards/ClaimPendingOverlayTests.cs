/*
 * Checks what ClaimPendingOverlay does with a reward between the tap and the moment the server is
 * reached: which claims are accepted, under which key they wait, and how much they add to the
 * numbers on the screen. Enter starts a game whose server is cut off, so accepted claims stay in
 * DurableOutboundQueue where the tests can look at them. The disk belongs to the test and not to
 * the game, so disposing of the driver and calling Enter again is a new launch with the same
 * files. Enqueue methods return a task that gets on only while the game is stepped, which IsTaken
 * does.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class ClaimPendingOverlayTests : IDisposable
{
    /// <summary>
    /// Outlives each driver, and can be told to refuse calls or to make one file unreadable.
    /// </summary>
    readonly ForgetfulFiles _disk = new();
    GameDriver _driver;
    /// <summary>
    /// Counts how often OnChanged was raised. Tests set it back to 0 before the step they want to
    /// watch.
    /// </summary>
    int _told;

    public ClaimPendingOverlayTests() => _driver = Enter();

    /// <summary>
    /// Takes a new snapshot each time it is enumerated, so it shows the queue as it is at that
    /// moment. Type, key and payload become one text, which makes a wrong payload as visible as a
    /// wrong key.
    /// </summary>
    static IEnumerable<string> Waiting =>
        DurableOutboundQueue
            .SnapshotForUid(AuthRuntimeContext.Uid)
            .Select(item => $"{item.type} {item.idempotencyKey} {item.payloadJson}");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_reward_counts_with_the_tap_and_only_once()
    {
        int shown = 0;
        // The pending sum is read inside the event, so the claim must already count when listeners
        // hear of it, and not only afterwards.
        _driver.Find<UserCurrencyManager>().OnStarGemChanged += _ => shown = ClaimPendingOverlay.GetPendingStarGem();
        Task<bool> taken = ClaimPendingOverlay.EnqueueMailSingleClaim(AuthRuntimeContext.Uid, "m", Gems(7, 5));
        // 7 + 5 = 12, before the game has made a single step. The star seed in the same gift is
        // left out.
        Assert.Equal(12, shown);
        Assert.True(ClaimPendingOverlay.HasPendingMailSingle(AuthRuntimeContext.Uid, "m"));
        // The number is there at once, but the task waits for the disk. Its result alone tells
        // whether the claim is really kept.
        Assert.False(taken.IsCompleted);
        Assert.True(IsTaken(taken));
        _told = 0;
        shown = 0;
        // The same mail is refused even with other contents, and silently: no event, and the sum
        // stays at 12 rather than growing to 19.
        Assert.False(IsTaken(ClaimPendingOverlay.EnqueueMailSingleClaim(AuthRuntimeContext.Uid, "m", Gems(7))));
        Assert.Equal(0, _told);
        Assert.Equal(0, shown);
        Assert.Equal(12, ClaimPendingOverlay.GetPendingStarGem());
        // Asking by the name in small letters gives 0 although twelve gems are waiting.
        Assert.Equal(0, ClaimPendingOverlay.GetPendingCurrency("stargem"));
    }

    /// <summary>An immediate refusal means that the claim is under way, and isn't told to the player.</summary>
    [Fact]
    public void A_disk_that_can_not_be_read_refuses_a_claim_after_a_while()
    {
        // A first claim has to be saved, so that the next launch finds a queue file that it can't
        // read.
        Assert.True(IsTaken(ClaimPendingOverlay.EnqueueCampaignStarRewardsClaim(AuthRuntimeContext.Uid, ["a"])));
        _driver.FinishSaving();
        _driver.Dispose();
        // Set before Enter, so the file is unreadable from the very start of the new launch.
        _disk.Unreadable = "outbound_queue.json";
        _driver = Enter();
        Task<bool> refused = ClaimPendingOverlay.EnqueueCampaignStarRewardsClaim(AuthRuntimeContext.Uid, ["b"]);
        // The order matters: IsCompleted is read first, while the task is still open, and then
        // IsTaken steps the game until the refusal comes.
        Assert.Equal((false, false), (refused.IsCompleted, IsTaken(refused)));
        Assert.All(_driver.Log.Errors, static error => Assert.Contains("can't be read just now", error));
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void Each_kind_has_its_own_key()
    {
        TakeAll();
        // TakeAll has claimed the same two ids in another order, with one repeated and one blank.
        // The claim is refused, so none of that makes a new key.
        Assert.False(IsTaken(ClaimPendingOverlay.EnqueueCampaignStarRewardsClaim(AuthRuntimeContext.Uid, ["a", "b"])));
        // The texts are compared whole, so the order of the JSON properties counts as well.
        // Missing lists are written as empty ones, a missing catalog becomes "default", and a
        // preview carries -1 as its final count.
        Assert.Equal(
            [
                """QuestClaimMilestone claim:questMilestone:d """
                    + """{"dailyId":"d","previewRewards":[],"progressEntries":[]}""",
                """QuestClaimSingle claim:questSingle:d:q """
                    + """{"dailyId":"d","questId":"q","previewRewards":[]"""
                    + ""","progressEntries":[{"questId":"q","progress":3}]}""",
                """QuestClaimAll claim:questAll:d:-9 """
                    + """{"dailyId":"d","signature":-9,"previewRewards":[],"progressEntries":[]}""",
                """PassClaimAll claim:passAll:p:4:8 {"passId":"p","previewRewards":[]}""",
                """AchievementClaim claim:achTier:default:a:1 """
                    + """{"achievementId":"a","tierOrder":1,"catalogId":"default","previewRewards":[]}""",
                """AchievementClaim claim:achAll:default:5 """
                    + """{"achievementId":"","tierOrder":0,"catalogId":"default","previewRewards":[]}""",
                """MembershipClaimStarGem claim_stargem:day """
                    + """{"previewRewards":[{"itemId":"StarGem","count":3,"channel":"","finalCount":-1}]}""",
                """SweepTicketClaimPackageDailySupply claim:sweepPackageDaily:day """
                    + """{"previewRewards":[{"itemId":"StarGem","count":4,"channel":"","finalCount":-1},"""
                    + """{"itemId":"acceleration_ticket","count":2,"channel":"","finalCount":-1}]}""",
                """CampaignClaimStarRewards claim:campaignStars:2:ad69d29e """
                    + """{"rewardIds":["a","b"],"previewRewards":[]}""",
            ],
            Waiting
        );
    }

    [Fact]
    public void What_is_taken_counts_and_cant_be_taken_again()
    {
        TakeAll();
        // Three gems of the membership and four of the daily supply; the other claims were taken
        // without a preview and add nothing.
        Assert.Equal(7, ClaimPendingOverlay.GetPendingStarGem());
        Assert.Equal(2, ClaimPendingOverlay.GetPendingAccelerationTicket());
        // Sorted for the comparison, because the order of the ids is not part of the rule.
        Assert.Equal(["a", "b"], ClaimPendingOverlay.GetPendingCampaignStarRewardIds().Order());
        Assert.True(ClaimPendingOverlay.HasPendingMilestoneForDisplay());
        Assert.True(ClaimPendingOverlay.HasPendingQuestSingle(AuthRuntimeContext.Uid, "d", "q"));
        Assert.True(ClaimPendingOverlay.HasPendingQuestAll(AuthRuntimeContext.Uid, "d", -9));
        Assert.True(ClaimPendingOverlay.HasPendingPassAll(AuthRuntimeContext.Uid, "p", 4, 8));
        // The tier was claimed with an empty catalog and is asked for with null; both have to lead
        // to the same claim.
        Assert.True(ClaimPendingOverlay.HasPendingAchievementTier(AuthRuntimeContext.Uid, null, "a", 1));
        Assert.True(ClaimPendingOverlay.HasPendingMembershipStarGem(AuthRuntimeContext.Uid, "day"));
    }

    [Fact]
    public void What_could_never_be_paid_is_not_taken()
    {
        Assert.False(IsTaken(ClaimPendingOverlay.EnqueueMailSingleClaim(null, "m", Gems(7))));
        Assert.False(IsTaken(ClaimPendingOverlay.EnqueueMailSingleClaim(AuthRuntimeContext.Uid, "", Gems(7))));
        Assert.False(IsTaken(ClaimPendingOverlay.EnqueueQuestSingleClaim(AuthRuntimeContext.Uid, "d", "", null, null)));
        Assert.False(
            IsTaken(ClaimPendingOverlay.EnqueueAchievementTierClaim(AuthRuntimeContext.Uid, "", "a", 0, null))
        );
        // The gems decide here: TakeAll gets 3 and 0 accepted, while 0 and 5 are refused.
        Assert.False(IsTaken(ClaimPendingOverlay.EnqueueMembershipStarGemClaim(AuthRuntimeContext.Uid, "day", 0, 5)));
        // Five gems without a ticket are refused, although four gems with two tickets are accepted
        // in TakeAll.
        Assert.False(
            IsTaken(ClaimPendingOverlay.EnqueueSweepTicketPackageDailySupplyClaim(AuthRuntimeContext.Uid, "day", 5, 0))
        );
        // Blank ids are dropped, which leaves nothing to claim.
        Assert.False(IsTaken(ClaimPendingOverlay.EnqueueCampaignStarRewardsClaim(AuthRuntimeContext.Uid, [" "])));
        // A claim that is refused at the door must not raise OnChanged either, or screens would be
        // redrawn for nothing.
        Assert.Equal((0, 0), (Waiting.Count(), _told));
    }

    [Fact]
    public void The_gift_lies_there_again_when_the_disk_refuses_it()
    {
        // Leaves the disk a single call, so saving the queue fails partway.
        _disk.CallsLeft = 1;
        Assert.False(IsTaken(ClaimPendingOverlay.EnqueueMailSingleClaim(AuthRuntimeContext.Uid, "m", Gems(7))));
        // More than one event is expected: one when the gift was counted with the tap, and another
        // when it was withdrawn. Without the second, screens would go on showing it as taken.
        Assert.Equal((0, 0, true), (Waiting.Count(), ClaimPendingOverlay.GetPendingStarGem(), _told > 1));
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void Only_new_claims_of_this_launch_are_shown()
    {
        Assert.True(
            IsTaken(ClaimPendingOverlay.EnqueueMailSingleClaim(AuthRuntimeContext.Uid, "m", Gems(7)))
                && IsTaken(ClaimPendingOverlay.EnqueueDailyGiftClaim(AuthRuntimeContext.Uid, "s", 2))
                && IsTaken(ClaimPendingOverlay.EnqueueCampaignStarRewardsClaim(AuthRuntimeContext.Uid, ["a"]))
        );
        // The game's day stands between the season and the number of the gift, so the same number
        // on another day is a different claim.
        Assert.Equal("claim:dailyGift:s:2026-01-01:2", ClaimPendingOverlay.BuildDailyGiftIdempotencyKey("s", 2));
        // The mail was taken first, so it is the first in the snapshot. The loop relies on the
        // snapshot holding the queue's own item: a changed time has an effect on the pending sum.
        QueueItem claim = DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid)[0];
        // 6 hours x 3600 seconds x 1000 milliseconds.
        const long SixHours = 21_600_000;
        long now = _driver.Game.Clock.GetUtcNow().ToUnixTimeMilliseconds();
        // The limit itself still counts and a millisecond more does not. A time of 0 is taken as
        // unknown and not as very old, so those seven gems are shown.
        foreach ((long created, int shown) in new[] { (now - SixHours, 7), (now - SixHours - 1, 0), (0, 7) })
        {
            claim.createdAtUnixMs = created;
            Assert.Equal(shown, ClaimPendingOverlay.GetPendingStarGem());
        }
        // No extra saving is needed before the end of the game, since an accepted claim is already
        // on the disk.
        _driver.Dispose();
        _driver = Enter();
        Assert.Equal(3, Waiting.Count());
        // All three claims are still waiting to be sent, but the mail's gems no longer count and
        // its mail no longer passes for taken. The daily gift and the star rewards do stay marked
        // as taken after a new start.
        Assert.Equal(0, ClaimPendingOverlay.GetPendingStarGem());
        Assert.False(ClaimPendingOverlay.HasPendingMailSingle(AuthRuntimeContext.Uid, "m"));
        Assert.True(ClaimPendingOverlay.HasPendingDailyGiftClaim(AuthRuntimeContext.Uid, "s", 2));
        Assert.Equal(["a"], ClaimPendingOverlay.GetPendingCampaignStarRewardIds());
    }

    [Fact]
    public void A_listener_that_fails_keeps_no_claim_from_being_taken()
    {
        // Added before the counting listener, so a plain call of the event would stop at the
        // exception and leave the second one unheard.
        ClaimPendingOverlay.OnChanged += Fail;
        int told = 0;
        ClaimPendingOverlay.OnChanged += () => told++;
        bool isPurseTold = false;
        _driver.Find<UserCurrencyManager>().OnStarGemChanged += _ => isPurseTold = true;
        Assert.True(
            IsTaken(ClaimPendingOverlay.EnqueueMailSingleClaim(AuthRuntimeContext.Uid, "m", Gems(7))) && isPurseTold
        );
        Assert.True(told > 0);
        // Clearing the account's caches takes the gems off the display, yet the claim stays in the
        // queue to be sent.
        AccountScopedCacheCoordinator.ClearAll();
        Assert.Equal((1, 0), (Waiting.Count(), ClaimPendingOverlay.GetPendingStarGem()));
        ClaimPendingOverlay.OnChanged -= Fail;
        // A listener's exception ends up in the log instead of reaching the caller.
        Assert.All(_driver.Log.Errors, static error => Assert.Contains("a broken screen", error));
        _driver.Log.Errors.Clear();

        static void Fail() => throw new InvalidOperationException("a broken screen");
    }

    /// <param name="wasSent">By the queue, so the server speaks of this very claim.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_reward_that_was_had_elsewhere_is_withdrawn(bool wasSent)
    {
        string uid = AuthRuntimeContext.Uid;
        List<RewardPopup.RewardItemData> shown = [new(ItemIDType.StarGem, 7)];
        Assert.True(IsTaken(ClaimPendingOverlay.EnqueueMailSingleClaim(uid, "older", Gems(1))));
        // The older claim is fetched before the new one exists, so the first item of the snapshot
        // can only be that one.
        QueueItem older = DurableOutboundQueue.SnapshotForUid(uid)[0],
            claim = QueueItem.Of(
                uid,
                QueueItemType.MailClaimSingle,
                "k",
                new DurableOutboundQueue.MailClaimSinglePayload { mailId = "m" }
            );
        // Stands for the question whether the reward was had elsewhere, so the test decides when
        // the answer comes.
        var wasHad = new TaskCompletionSource<bool>();
        // Accepted while that question is still open: the popup may open before anything is known.
        Assert.True(IsTaken(RewardClaim.AtOnce([claim], shown, static () => { }, () => wasHad.Task)));
        _driver.StepUntil(static () => Popups.Get<RewardPopup>().IsOpen, 3);
        // The older claim is sent in any case, which says nothing of this one.
        DurableOutboundQueue.RemoveWhere(uid, item => wasSent || item == older);
        wasHad.SetResult(true);
        _driver.Run(1);
        // If the claim is still waiting, the reward really came from elsewhere: the popup closes
        // and a message says so. If it was sent, "had" refers to this claim's own payment, so the
        // popup stays open and no message comes.
        Assert.Equal(
            (wasSent, wasSent ? "" : Game.Of<Texts>().Get("event.taken_elsewhere")),
            (Popups.Get<RewardPopup>().IsOpen, _driver.Message)
        );
    }

    /// <summary>
    /// Adds a star seed to each gift, so a sum that counted all entries instead of the gems would
    /// be too high by one.
    /// </summary>
    static List<QuestRewardEntryFb> Gems(params int[] counts) =>
        [
            .. counts.Select(static count => new QuestRewardEntryFb { itemId = "StarGem", count = count }),
            new() { itemId = "StarSeed", count = 1 },
        ];

    /// <summary>Takes one reward of each kind, except mails and daily gifts.</summary>
    void TakeAll()
    {
        string uid = AuthRuntimeContext.Uid;
        Assert.True(IsTaken(ClaimPendingOverlay.EnqueueMilestoneClaim(uid, "d", null, null)));
        List<QuestProgressSyncEntryFb> progress = [new() { questId = "q", progress = 3 }];
        Assert.True(IsTaken(ClaimPendingOverlay.EnqueueQuestSingleClaim(uid, "d", "q", null, progress)));
        Assert.True(IsTaken(ClaimPendingOverlay.EnqueueQuestAllClaim(uid, "d", -9, null, null)));
        Assert.True(IsTaken(ClaimPendingOverlay.EnqueuePassAllClaim(uid, "p", 4, 8, null)));
        // An empty catalog here and null in the next line stand for the default one, which the
        // expected keys show.
        Assert.True(IsTaken(ClaimPendingOverlay.EnqueueAchievementTierClaim(uid, "", "a", 1, null)));
        Assert.True(IsTaken(ClaimPendingOverlay.EnqueueAchievementAllClaim(uid, null, 5, null)));
        Assert.True(IsTaken(ClaimPendingOverlay.EnqueueMembershipStarGemClaim(uid, "day", 3, 0)));
        Assert.True(IsTaken(ClaimPendingOverlay.EnqueueSweepTicketPackageDailySupplyClaim(uid, "day", 4, 2)));
        // Unsorted, with a repeat and a blank, so that the expected payload of just a and b proves
        // the tidying.
        Assert.True(IsTaken(ClaimPendingOverlay.EnqueueCampaignStarRewardsClaim(uid, ["b", "a", "a", " "])));
    }

    /// <summary>
    /// Steps the game until the task is done. Awaiting it without steps would get nowhere, as the
    /// saving goes on only while the game runs.
    /// </summary>
    bool IsTaken(Task<bool> taken) => _driver.Ask(_ => taken);

    GameDriver Enter()
    {
        GameDriver driver = GameDriver.Start("dim", files: _disk);
        // Cut off before the sign-in, so that no claim, not even one from an earlier launch, is
        // answered and leaves the queue.
        driver.Server.IsCut = true;
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        driver.SignIn("a");
        // Added last, so events raised by the start or the sign-in aren't counted and a test can
        // expect exactly 0.
        ClaimPendingOverlay.OnChanged += () => _told++;
        return driver;
    }
}
