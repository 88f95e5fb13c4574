/*
 * Checks how the number of gems on the screen, the saved balance and the queue of claims behave
 * from the tap until the server has answered. A test prepares the answers in InstantServer, takes
 * a reward through ClaimPendingOverlay or puts a QueueItem straight into DurableOutboundQueue, and
 * lets Send flush the queue. The constructor starts the purse at 300 gems and listens for changes,
 * so the tests can compare the numbers that were shown, one after another. Judges skips queue and
 * server and calls a resolver directly with an answer that was read from JSON.
 */
using Engine;
using OutGame.Backend;
using Xunit;

/// <summary>What becomes of a reward that was taken at once, when the server answers.</summary>
public sealed class ClaimAnswerTests : IDisposable
{
    /// <summary>
    /// Both go with a start of 300 gems: Gift pays nine where seven were expected, so it ends at
    /// 309, and Balance has just the seven, 307.
    /// </summary>
    const string Gift = """{"itemId":"StarGem","count":9,"channel":"wallet","finalCount":309}""",
        Balance = """{"ok":true,"entries":[{"currency":"StarGem","amount":307}]}""";

    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly InstantServer _server = new();
    readonly SaveLoadDataManager _save;
    /// <summary>
    /// The numbers in the order they were told, without repeats in a row. "307 309" therefore means
    /// one correction, however often the events fired.
    /// </summary>
    readonly List<int> _shown = [],
        _pending = [];

    public ClaimAnswerTests()
    {
        // The balance is set before the sign-in and before the listeners are added, so the 300
        // itself is not recorded as a change.
        _save = _driver.Find<SaveLoadDataManager>();
        _save.InitializeFromLocal();
        _save.Server.starGem = 300;
        FirebaseHttpClient.SetInstanceForTests(_server);
        _driver.SignIn("a");
        ClaimPendingOverlay.OnChanged += () =>
        {
            int now = ClaimPendingOverlay.GetPendingStarGem();
            // The default of -1 lets a first 0 be recorded too. A list of 7 and 0 thus also proves
            // that nothing was announced with no gems pending before the tap.
            if (_pending.LastOrDefault(-1) != now)
                _pending.Add(now);
        };
        _driver.Find<UserCurrencyManager>().OnStarGemChanged += _ =>
        {
            // The display number is recorded, not the saved one: with 300 saved and seven waiting
            // it is 307 before any answer has come.
            int now = RewardSettlement.GetDisplayStarGem();
            if (_shown.LastOrDefault() != now)
                _shown.Add(now);
        };
    }

    /// <summary>
    /// Builds a new list on each use, so two claims in one test don't share their entries.
    /// </summary>
    static List<QuestRewardEntryFb> SevenGems => [new() { itemId = "StarGem", count = 7 }];

    public void Dispose() => _driver.Dispose();

    [Theory]
    // Seven gems were expected and nine were given, so the number is corrected.
    [InlineData($$"""{"ok":true,"rewards":[{{Gift}}]}""", "", "307 309")]
    [InlineData(
        """{"ok":true,"rewards":[{"itemId":"StarGem","count":7,"channel":"wallet","finalCount":307}]}""",
        "",
        "307"
    )]
    // The first answer was lost, and this one repeats it. The number stays while the balance is asked for.
    [InlineData($$"""{"ok":true,"idempotent":true,"rewards":[{{Gift}}]}""", Balance, "307")]
    // The answer tells only of something else in the gift, so the balance is asked for.
    [InlineData(
        """{"ok":true,"rewards":[{"itemId":"2005","count":1,"channel":"wallet","finalCount":4}]}""",
        Balance,
        "307"
    )]
    [InlineData("""{"ok":false,"error":"ERR_GONE"}""", "", "307 300")]
    public void The_gems_are_there_with_the_tap_and_never_twice(string answer, string balance, string shown)
    {
        _server.Answer(answer);
        // An empty balance means that no second answer is prepared, because the first one settles
        // the matter.
        if (balance.Length > 0)
            _server.Answer(balance);
        Send(ClaimPendingOverlay.EnqueueMailSingleClaim("a", "m", SevenGems));
        // A refusal has to take back what the tap promised: 300 + 7 = 307 is shown first, then 300
        // again. Where the answer confirms 307, no second number may appear.
        Assert.Equal(shown, string.Join(' ', _shown));
        // Seven gems wait for their answer, and then none.
        Assert.Equal([7, 0], _pending);
        // A refused claim must leave the queue as well as a paid one, or it would be sent again.
        Assert.Empty(DurableOutboundQueue.SnapshotForUid("a"));
    }

    /// <summary>
    /// Here a repeated answer still counts as Committed. Only the claim result tells that the
    /// reward went to another claim, and an unknown result with "ok" false is a rejection.
    /// </summary>
    [Theory]
    [InlineData("""{"ok":true,"claimResult":"already_claimed_other"}""", "AlreadyDone")]
    [InlineData($$"""{"ok":true,"idempotent":true,"rewards":[{{Gift}}]}""", "Committed")]
    [InlineData("""{"ok":false,"claimResult":"?"}""", "Rejected")]
    public void The_answer_to_a_days_quests_is_judged_by_its_claim_result(string answer, string outcome) =>
        Judges<QuestClaimMilestoneResponse>(
            outcome,
            QueueItemType.QuestClaimMilestone,
            answer,
            ClaimPendingOverlay.ResolveMilestoneFromServer
        );

    /// <summary>
    /// Unlike the day's quests, a repeated answer means AlreadyDone here. The error code is
    /// compared with its case: the same words in small letters are a rejection.
    /// </summary>
    [Theory]
    [InlineData("""{"ok":true}""", "Committed")]
    [InlineData("""{"ok":true,"idempotent":true}""", "AlreadyDone")]
    [InlineData("""{"ok":false,"error":"ERR_ALREADY_CLAIMED"}""", "AlreadyDone")]
    [InlineData("""{"ok":false,"error":"err_already_claimed"}""", "Rejected")]
    public void A_quest_may_have_been_paid_before(string answer, string outcome) =>
        Judges<QuestClaimRewardResponse>(
            outcome,
            QueueItemType.QuestClaimSingle,
            answer,
            ClaimPendingOverlay.ResolveQuestSingleFromServer
        );

    /// <summary>
    /// A third rule: a repeated answer is Committed, and an error needs only to contain
    /// "already_claimed", as "x_already_claimed" does, to mean AlreadyDone.
    /// </summary>
    [Theory]
    [InlineData("""{"ok":true,"idempotent":true}""", "Committed")]
    [InlineData("""{"ok":false,"error":"x_already_claimed"}""", "AlreadyDone")]
    [InlineData("""{"ok":false,"error":"x"}""", "Rejected")]
    public void An_achievement_may_have_been_paid_before(string answer, string outcome) =>
        Judges<AchievementStateResponse>(
            outcome,
            QueueItemType.AchievementClaim,
            answer,
            ClaimPendingOverlay.ResolveAchievementFromServer
        );

    /// <summary>"ok" alone: the server had not heard yet what the reward was for.</summary>
    [Theory]
    [InlineData(QueueItemType.QuestClaimAll, "{}", """{"ok":true}""", "waits")]
    [InlineData(QueueItemType.QuestClaimAll, "{}", """{"ok":true,"milestoneClaimed":true}""", "done")]
    [InlineData(QueueItemType.PassClaimAll, """{"passId":"Stage_Clear_1"}""", """{"ok":true}""", "waits")]
    [InlineData(QueueItemType.PassClaimAll, """{"passId":"season"}""", """{"ok":true}""", "done")]
    [InlineData(
        QueueItemType.PassClaimAll,
        """{"passId":"Stage_Clear_1"}""",
        """{"ok":true,"claimedLevels":[{"level":1}]}""",
        "done"
    )]
    [InlineData(
        QueueItemType.CampaignClaimStarRewards,
        """{"rewardIds":["s"]}""",
        """{"ok":true,"campaignProgress":{},"claimedRewardIds":["s"],"rewardAmount":5,"newStarGemBalance":0}""",
        "waits"
    )]
    [InlineData(
        QueueItemType.CampaignClaimStarRewards,
        """{"rewardIds":["s"]}""",
        """{"ok":true,"campaignProgress":{},"claimedRewardIds":["s"],"rewardAmount":5,"newStarGemBalance":305}""",
        "done"
    )]
    [InlineData(
        QueueItemType.CampaignClaimStarRewards,
        """{"rewardIds":["s"]}""",
        """{"ok":true,"claimedRewardIds":[],"newStarGemBalance":300}""",
        "waits"
    )]
    [InlineData(QueueItemType.CampaignClaimStarRewards, """{"rewardIds":["s"]}""", """{"ok":false}""", "done")]
    public void An_answer_that_proves_nothing_moves_nothing(
        QueueItemType type,
        string payload,
        string answer,
        string end
    )
    {
        // For star rewards the answer must name the claimed ids and give a balance that fits. Five
        // gems with a new balance of 0 leave the claim waiting, the same five with 305 end it, and
        // an empty list of ids leaves it waiting although "ok" is true. A plain refusal is an end
        // too.
        QueueItem claim = Claim(type, payload);
        _server.Answer(answer);
        Send(DurableOutboundQueue.TryEnqueuePersisted(claim));
        Assert.Equal(end, DurableOutboundQueue.IsStillQueued(claim) ? "waits" : "done");
        // Only a waiting claim is held to 300, since an answer that ends one may change the
        // balance, for example to 305.
        if (end == "waits")
            Assert.Equal(300, _save.Server.starGem);
    }

    [Fact]
    public void Gems_for_stars_are_told_only_to_whoever_took_them_since_the_game_began()
    {
        List<string> told = [];
        ClaimPendingOverlay.OnCampaignStarRewardsGranted += (uid, gems) => told.Add($"{uid} {gems}");
        const string Answer =
            """{"ok":true,"campaignProgress":{},"claimedRewardIds":["s"],"rewardAmount":5,"newStarGemBalance":305}""";
        // Two equal answers, one for each claim below. Both give the balance as 305, so it must
        // not rise to 310 with the second.
        _server.Answer(Answer);
        _server.Answer(Answer);
        Send(ClaimPendingOverlay.EnqueueCampaignStarRewardsClaim("a", ["s"]));
        // This claim goes into the queue without the overlay's enqueue method, like one that was
        // left from an earlier launch. It is settled, but its gems are not announced.
        Send(
            DurableOutboundQueue.TryEnqueuePersisted(
                Claim(QueueItemType.CampaignClaimStarRewards, """{"rewardIds":["t"]}""")
            )
        );
        Assert.Equal("a 5", Assert.Single(told));
        Assert.Equal(305, _save.Server.starGem);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Gems_for_stars_close_no_stage_that_was_opened_meanwhile(bool isRepeated)
    {
        // The claim's answer carries stage 3, while the player has cleared stage 4 by the time it
        // is handled. Taking it over as it stands would close a stage.
        _server.Answer(
            $$"""{"ok":true,"idempotent":{{(isRepeated ? "true" : "false")}},"campaignProgress":{{Progress(3)}}"""
                + $$""","claimedRewardIds":["s"],"rewardAmount":5,"newStarGemBalance":305}"""
        );
        _server.Answer($$"""{"ok":true,"campaignProgress":{{Progress(4)}}}""");
        _server.Answer("""{"ok":true,"counts":[]}""");
        // A repeated answer may hold old progress even if the stage was cleared before the claim
        // was sent, so Clear runs first. Otherwise the stage is cleared while the request is under
        // way.
        if (isRepeated)
            Clear();
        else
            _server.Meanwhile = () =>
            {
                // The hook removes itself first, so that the requests that follow the claim don't
                // clear the stage again.
                _server.Meanwhile = null;
                _server.Until = ClearLater();
            };
        Send(ClaimPendingOverlay.EnqueueCampaignStarRewardsClaim("a", ["s"]));
        Assert.Equal(4, _save.Server.campaignProgress.tracks[0].highestClearedStageIndex);

        async Task ClearLater()
        {
            // Yielding hands an unfinished task back to the hook, so Clear runs later and not
            // inside the hook's own call.
            await Task.Yield();
            Clear();
        }

        void Clear()
        {
            // The ticket is captured at the moment of clearing, which makes this progress newer
            // than a read that began with the claim.
            CampaignProgressService.Take(Read<CampaignProgressData>(Progress(4)), RewardSettlement.CaptureReadTicket());
        }

        static string Progress(int cleared) =>
            """{"legacyMigrationCompleted":true,"tracks":[{"chapterId":"main_002","unlocked":true"""
            + $$""","highestClearedStageIndex":{{cleared}} }]}""";
    }

    /// <summary>
    /// A purchase was answered while the claim was on its way: which of the two counts is the newer one only the server
    /// knows.
    /// </summary>
    [Fact]
    public void A_count_that_was_overtaken_is_asked_for()
    {
        // This count of 309 knows nothing of the purchase that brings the purse to 200 in the
        // meantime.
        _server.Answer($$"""{"ok":true,"rewards":[{{Gift}}]}""");
        _server.Meanwhile = () =>
        {
            _server.Meanwhile = null;
            _server.Until = Buy();
        };
        // The balance that is asked for has both: 200 after the purchase and the seven gems of the
        // claim.
        _server.Answer("""{"ok":true,"entries":[{"currency":"StarGem","amount":207}]}""");
        Send(ClaimPendingOverlay.EnqueueMailSingleClaim("a", "m", SevenGems));
        // 309 must not turn up between the two numbers, not even for a moment.
        Assert.Equal("307 207", string.Join(' ', _shown));
        Assert.Equal(207, _save.Server.starGem);

        async Task Buy()
        {
            await Task.Yield();
            _driver.Find<UserCurrencyManager>().ApplyBalancesSnapshotFromServer(new() { ["StarGem"] = 200 });
        }
    }

    /// <summary>
    /// The first was paid, but the server failed before it could say so. The balance in the second answer has both.
    /// </summary>
    [Fact]
    public void The_answer_to_one_gift_does_not_count_another_twice()
    {
        // An internal error leaves open whether the gift was paid, so the claim has to stay in the
        // queue and be sent again.
        _server.AnswerRaw("""{"ok":false,"error":{"code":"INTERNAL"}}""");
        _server.Answer(
            """{"ok":true,"rewards":[{"itemId":"StarGem","count":7,"channel":"wallet","finalCount":314}]}"""
        );
        // Holds both "idempotent" and the balances, so it can answer the repeated claim as well as
        // a question for the purse. It is written with the outer "ok" and "data", which the texts
        // given to Answer go without.
        _server.Usual =
            """{"ok":true,"data":{"ok":true,"idempotent":true,"entries":[{"currency":"StarGem","amount":314}]}}""";
        // Only waits until the claim is taken and doesn't flush, so the second gift can be tapped
        // while the first is still unsettled.
        Assert.True(_driver.Ask(_ => ClaimPendingOverlay.EnqueueMailSingleClaim("a", "m", SevenGems)));
        Send(ClaimPendingOverlay.EnqueueMailSingleClaim("a", "n", SevenGems));
        // The first claim has to be tried again, which takes longer than the flush that Send waits
        // for.
        _driver.StepUntil(() => _save.Server.starGem == 314, maxSeconds: 10);
        // A wrong number could still come after the right one, so the game runs on for a second
        // before the list is compared.
        _driver.Run(1);
        // 314 is 300 and twice seven. If the first gift still counted as pending on top of the
        // second answer's balance, 321 would be shown.
        Assert.Equal("307 314", string.Join(' ', _shown));
    }

    [Fact]
    public void A_gift_that_still_lies_there_can_be_tapped_again_and_brings_nothing_more()
    {
        _server.Answer(
            """{"ok":true,"rewards":[{"itemId":"StarGem","count":7,"channel":"wallet","finalCount":307}]}"""
        );
        Send(ClaimPendingOverlay.EnqueueMailSingleClaim("a", "m", SevenGems));
        // This answer names no rewards and no count, so the balance prepared next is needed to
        // settle it.
        _server.Answer("""{"ok":true,"idempotent":true}""");
        _server.Answer(Balance);
        // The first claim has left the queue, so the same mail is accepted again. Its seven gems
        // must not be promised anew, or 314 would be shown.
        Send(ClaimPendingOverlay.EnqueueMailSingleClaim("a", "m", SevenGems));
        Assert.Equal("307", string.Join(' ', _shown));
    }

    /// <summary>While the claim was on its way, balances that the server told were ignored.</summary>
    [Fact]
    public void After_a_gift_was_given_up_the_purse_is_read()
    {
        // Unlike an internal error, NOT_FOUND ends the claim, and no later answer to it will bring
        // a count.
        _server.AnswerRaw("""{"ok":false,"error":{"code":"NOT_FOUND"}}""");
        _server.Usual = $$"""{"ok":true,"data":{{Balance}}}""";
        Send(ClaimPendingOverlay.EnqueueMailSingleClaim("a", "m", SevenGems));
        // The failed claim is expected to log errors, so they are cleared here.
        _driver.Log.Errors.Clear();
        // Both numbers are compared because they agree only when nothing is pending any more: a
        // leftover claim would lift the display to 314.
        Assert.Equal((307, 307), (_save.Server.starGem, RewardSettlement.GetDisplayStarGem()));
    }

    /// <summary>As on the title, where a claim is sent that has waited since the last time.</summary>
    [Fact]
    public void A_pass_is_paid_where_there_are_no_screens()
    {
        _server.Answer($$"""{"ok":true,"claimedLevels":[{"level":1}],"rewards":[{{Gift}}]}""");
        // Without the popup canvas no reward can be presented. The payment must not depend on it,
        // so the count of 309 still has to reach the save.
        _driver.Find<PopupCanvasManager>().Object.Destroy();
        Send(DurableOutboundQueue.TryEnqueuePersisted(Claim(QueueItemType.PassClaimAll, """{"passId":"season"}""")));
        Assert.Equal(309, _save.Server.starGem);
    }

    [Fact]
    public void When_somebody_fails_who_hears_of_the_reward_all_is_read_anew()
    {
        const string Chocolate = """{"itemId":"chocolate","count":1,"channel":"persistent","finalCount":1}""";
        QueueItem claim = Claim(QueueItemType.QuestClaimSingle);
        Assert.True(DurableOutboundQueue.Enqueue(claim));
        bool isBroken = true;
        // The listener throws while the reward is being applied, so the exception breaks off the
        // resolver halfway.
        _driver.Find<ItemManager>().OnItemCountChanged += (thing, _) =>
        {
            if (isBroken && thing == ItemIDType.Chocolate)
                throw new InvalidOperationException("a broken screen");
        };
        // The exception is passed on to the caller. What is checked afterwards is the cleaning up
        // that happens in spite of it.
        Assert.Throws<InvalidOperationException>(() =>
            ClaimPendingOverlay.ResolveQuestSingleFromServer(
                claim,
                Read<QuestClaimRewardResponse>($$"""{"ok":true,"questId":"q","rewards":[{{Chocolate}}]}"""),
                RewardSettlement.CaptureReadTicket()
            )
        );
        // From here on the listener lets changes through, so it can't disturb what the game still
        // does in this test.
        isBroken = false;
        // It is unknown how much was applied before the failure, so the balances are fetched. The
        // claim itself is gone from the queue, or the reward would be handled a second time.
        Assert.Contains("walletGetBalances", _server.Asked);
        Assert.False(DurableOutboundQueue.IsStillQueued(claim));
    }

    /// <summary>
    /// The claim is never put into the queue, so this tests the judgement alone. Outcomes are
    /// compared by the name of the enum value.
    /// </summary>
    static void Judges<T>(
        string outcome,
        QueueItemType type,
        string answer,
        Func<QueueItem, T, RewardSettlement.ReadTicket, ClaimPendingOverlay.ReconcileOutcome> judge
    )
        where T : class =>
        Assert.Equal(outcome, $"{judge(Claim(type), Read<T>(answer), RewardSettlement.CaptureReadTicket())}");

    /// <summary>
    /// Uses the running game's own JSON reader, so the driver must have been started before.
    /// </summary>
    static T Read<T>(string answer)
        where T : class => Game.Own<WireJson>().Read<T>(answer);

    /// <summary>
    /// The uid has to be the one that the constructor signs in and that Send flushes, or the claim
    /// would stay where it is.
    /// </summary>
    static QueueItem Claim(QueueItemType type, string payload = "{}") =>
        new()
        {
            uid = "a",
            type = type,
            idempotencyKey = "k",
            payloadJson = payload,
        };

    /// <summary>
    /// The game may send the claim by itself at any moment, so its answers have to be prepared before.
    /// </summary>
    void Send(Task<bool> taken)
    {
        // Asking steps the game until the task is done, and true means that the claim was accepted
        // and is stored.
        Assert.True(_driver.Ask(_ => taken));
        _driver.FinishSaving();
        // The flush isn't awaited, because it gets on only while the driver steps the game, which
        // the next line does.
        DurableOutboundQueue.TryFlushAsync("a");
        _driver.StepUntil(() => !DurableOutboundQueue.IsFlushInProgress, maxSeconds: 5);
        // Leaves a little time for what follows a flush, such as asking for the balance.
        _driver.Run(0.1f);
    }
}
