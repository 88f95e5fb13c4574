/*
 * Checks for many kinds of queued items which server function is called with which body, and how
 * the answer changes the save, the active run or the item's fate. The constructor loads a save,
 * puts an InstantServer in place of the network client and signs in account "a". Tests mostly
 * queue answers on _server first and then call End, which enqueues one item, starts a flush and
 * steps the game until the item is done, dead or waiting. Told and _server.Asked show the requests
 * made, and _save shows what was taken over from the answers.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>What the server is told by each kind of item, and what becomes of it then.</summary>
public sealed class QueuedCallTests : IDisposable
{
    const string Granted = """{"ok":true}""",
        Refused = """{"ok":false,"error":"NO"}""";

    /// <summary>For how long each item has waited. The server is told where that matters.</summary>
    const int SecondsAgo = 90;

    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly InstantServer _server = new();
    readonly SaveLoadDataManager _save;

    public QueuedCallTests()
    {
        _save = _driver.Find<SaveLoadDataManager>();
        _save.InitializeFromLocal();
        FirebaseHttpClient.SetInstanceForTests(_server);
        // Whoever plays is asked for his quests, and would take an answer that is meant for others.
        _driver.Find<DailyQuestManager>().IsOn = false;
        // Comes last, so that the save, the fake server and the switched-off quests are in place
        // before anything is asked for the account.
        _driver.SignIn("a");
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Each case gives the stored payload, the answer and the exact text of the call, with its
    /// fields in order. Several payloads are put right on the way: a rewardMultiplier of -3 and a
    /// rewardScale of 0 are both sent as 1, "golden_key" becomes "goldenKey" and " ATK " becomes
    /// "attack". Some contents also choose the function: a satiety spend with a route calls
    /// gameCampaignStartRun instead of gameWalletSpendSatiety, and a settlement mail goes to
    /// borderBlockadeSettlementClaimMail.
    /// </summary>
    [Theory]
    [InlineData(
        QueueItemType.RunRecordDeath,
        """{"runId":"r","claimReward":true,"stageIndex":1,"clearedFloors":3,"rewardMultiplier":2}""",
        """{"ok":true,"rewardClaimed":true,"starSeedBalanceAfter":7}""",
        """gameRunRecordDeath{"runId":"r","idempotencyKey":"k","claimReward":true"""
            + ""","stageIndex":1,"clearedFloors":3,"rewardMultiplier":2}"""
    )]
    [InlineData(
        QueueItemType.RunRecordClear,
        """{"runId":"r","stageIndex":1}""",
        Granted,
        """gameRunRecordClear{"runId":"r","stageIndex":1,"idempotencyKey":"k"}"""
    )]
    [InlineData(
        QueueItemType.ProgressRecordChapterClear,
        """{"runId":"r","chapterIndex":2}""",
        Granted,
        """progressRecordChapterClear{"chapterIndex":2,"runId":"r","idempotencyKey":"k"}"""
    )]
    [InlineData(
        QueueItemType.RunConfirmClear,
        """{"runId":"r","clearedStageIndex":1,"useV2":true,"claimReward":true,"rewardMultiplier":-3}""",
        Granted,
        """gameRunConfirmClear{"runId":"r","clearedStageIndex":1,"claimReward":true"""
            + ""","rewardMultiplier":1,"appVersion":"(version)"}"""
    )]
    [InlineData(
        QueueItemType.WalletMutateCurrency,
        """{"currency":"StarSeed","delta":5,"reason":"x"}""",
        Granted,
        """gameWalletMutateCurrency{"currency":"StarSeed","delta":5,"reason":"x","idempotencyKey":"k"}"""
    )]
    [InlineData(
        QueueItemType.WalletSpendSatiety,
        """{"clientRunSessionVersion":1,"amount":10,"clientRunId":"r","clientRunSeed":4"""
            + ""","clientKarmaRngSeed":5,"rewardScale":0}""",
        """{"ok":true,"runId":"r","maxSatiety":50}""",
        """gameWalletSpendSatiety{"amount":10,"selectedCharacterType":0"""
            + ""","suppressRunIdAssignment":false,"normalStageIndex":-1,"clientRunId":"r","clientRunSeed":4"""
            + ""","clientKarmaRngSeed":5,"rewardMultiplier":1,"rewardScale":1,"idempotencyKey":"k","secondsAgo":90}"""
    )]
    [InlineData(
        QueueItemType.WalletSpendSatiety,
        """{"clientRunSessionVersion":1,"amount":10,"clientRunId":"r","clientRunSeed":4,"clientKarmaRngSeed":5"""
            + ""","route":{"chapterId":"main_002","stageIndex":3}}""",
        """{"ok":true,"runId":"r","maxSatiety":50}""",
        """gameCampaignStartRun{"route":{"chapterId":"main_002","difficulty":0,"stageIndex":3},"amount":10"""
            + ""","selectedCharacterType":0,"idempotencyKey":"k","clientRunId":"r","clientRunSeed":4"""
            + ""","clientKarmaRngSeed":5,"rewardMultiplier":1,"secondsAgo":90}"""
    )]
    [InlineData(
        QueueItemType.WalletAddSatiety,
        """{"amount":5,"source":"ad"}""",
        """{"ok":true,"maxSatiety":50}""",
        """gameWalletAddSatiety{"amount":5,"source":"ad","idempotencyKey":"k","secondsAgo":90}"""
    )]
    [InlineData(
        QueueItemType.WalletSpendKey,
        """{"keyType":"golden_key","amount":1,"source":"x"}""",
        Granted,
        """walletSpendKey{"keyType":"goldenKey","amount":1,"source":"x","idempotencyKey":"k"}"""
    )]
    [InlineData(
        QueueItemType.WalletAddKey,
        """{"keyType":"rootKey","amount":1,"source":"x"}""",
        Granted,
        """gameWalletAddKey{"keyType":"rootKey","amount":1,"source":"x","idempotencyKey":"k"}"""
    )]
    [InlineData(QueueItemType.WalletUseReviveAd, "{}", Granted, """walletUseReviveAd{"idempotencyKey":"k"}""")]
    [InlineData(
        QueueItemType.InventoryGrantItems,
        """{"itemId":"i","amount":2,"reason":"x"}""",
        """{"entries":[]}""",
        """gameInventoryGrantItems{"grants":[{"itemId":"i","count":2}],"reason":"x","idempotencyKey":"k"}"""
    )]
    [InlineData(
        QueueItemType.BlessSetUnlock,
        """{"blessItemId":1021}""",
        Granted,
        """blessSetUnlock{"blessItemId":1021,"unlocked":true,"idempotencyKey":"k"}"""
    )]
    [InlineData(
        QueueItemType.AstraUpgradeStat,
        """{"statType":" ATK "}""",
        Granted,
        """gameAstraUpgradeStat{"statType":"attack","idempotencyKey":"k"}"""
    )]
    [InlineData(
        QueueItemType.RunBeginEventAttempt,
        """{"attemptId":"t","mode":"Classic","level":2,"rewardMultiplier":1"""
            + ""","entryCostType":"goldenKey","entryCostAmount":1}""",
        Granted,
        """runBeginEventAttempt{"attemptId":"t","mode":"Classic","level":2,"rewardMultiplier":1"""
            + ""","entryCostType":"goldenKey","entryCostAmount":1}"""
    )]
    [InlineData(
        QueueItemType.QuestClaimMilestone,
        """{"dailyId":"d"}""",
        Granted,
        """questClaimMilestone{"idempotencyKey":"k","progressEntries":[],"clientUtcOffsetMinutes":0}"""
    )]
    [InlineData(
        QueueItemType.QuestClaimSingle,
        """{"dailyId":"d","questId":"q","progressEntries":[{"questId":"q","progress":3}]}""",
        Granted,
        """questClaimReward{"questId":"q","idempotencyKey":"k","progressEntries":[{"questId":"q","progress":3}]"""
            + ""","clientUtcOffsetMinutes":0}"""
    )]
    [InlineData(
        QueueItemType.QuestClaimAll,
        """{"dailyId":"d","signature":9}""",
        """{"ok":true,"milestoneClaimed":true}""",
        """questClaimAll{"idempotencyKey":"k","progressEntries":[],"clientUtcOffsetMinutes":0}"""
    )]
    [InlineData(
        QueueItemType.MailClaimSingle,
        """{"mailId":"border_blockade_settlement_1"}""",
        Granted,
        """borderBlockadeSettlementClaimMail{"mailId":"border_blockade_settlement_1","idempotencyKey":"k"}"""
    )]
    [InlineData(
        QueueItemType.PassClaimAll,
        """{"passId":"p"}""",
        """{"ok":true,"claimedLevels":[{"level":1}]}""",
        """gamePassClaimAll{"passId":"p","idempotencyKey":"k","appVersion":""}"""
    )]
    [InlineData(
        QueueItemType.AchievementClaim,
        """{"achievementId":"x","tierOrder":2}""",
        Granted,
        """gameAchievementClaimTier{"achievementId":"x","tierOrder":2"""
            + ""","catalogId":"default","idempotencyKey":"k","progressEntries":[],"clientTimestampTicks":0}"""
    )]
    [InlineData(
        QueueItemType.MembershipClaimStarGem,
        "{}",
        """{"ok":true,"newStarGemBalance":5,"newAccelerationTicketBalance":1}""",
        """gameMembershipClaimDailyStarGem{"idempotencyKey":"k"}"""
    )]
    [InlineData(
        QueueItemType.DailyGiftClaim,
        """{"seasonId":"s","day":3,"takenOn":"2026-03-02"}""",
        Granted,
        """dailyClaimReward{"seasonId":"s","day":3,"idempotencyKey":"k","takenOn":"2026-03-02"}"""
    )]
    [InlineData(
        QueueItemType.WalletMutatePersistentCurrency,
        """{"field":"chocolate","delta":-1,"reason":"x"}""",
        Granted,
        """gameWalletMutatePersistentCurrency{"field":"chocolate","delta":-1,"reason":"x","idempotencyKey":"k"}"""
    )]
    [InlineData(
        QueueItemType.ShopExecuteExchange,
        """{"exchangeId":"e","pageId":"p","quantity":2,"totalCost":50}""",
        Refused,
        """gameShopExecuteExchange{"exchangeId":"e","pageId":"p","slotIndex":0"""
            + ""","quantity":2,"idempotencyKey":"k","appVersion":"(version)","currencyAccountId":"","secondsAgo":90}"""
    )]
    [InlineData(
        QueueItemType.CampaignClaimStarRewards,
        """{"rewardIds":["s"]}""",
        """{"ok":true,"campaignProgress":{},"claimedRewardIds":["s"],"rewardAmount":5,"newStarGemBalance":5}""",
        """campaignClaimStarRewards{"idempotencyKey":"k","rewardIds":["s"]}"""
    )]
    [InlineData(
        QueueItemType.CampaignRecordDeath,
        """{"runId":"r","rewardStageOrder":3,"stageTotalFloors":10,"clearedFloors":4,"rewardMultiplier":1}""",
        """{"ok":true,"rewardClaimed":true}""",
        """gameCampaignRecordDeath{"runId":"r","idempotencyKey":"k","route":{"chapterId":"","difficulty":0"""
            + ""","stageIndex":0},"rewardStageOrder":3,"stageTotalFloors":10,"clearedFloors":4,"rewardMultiplier":1}"""
    )]
    [InlineData(
        QueueItemType.SweepTicketClaimPackageDailySupply,
        "{}",
        """{"ok":true,"newStarGemBalance":5,"newAccelerationTicketBalance":1}""",
        """gameSweepTicketClaimPackageDailySupply{"idempotencyKey":"k"}"""
    )]
    [InlineData(
        QueueItemType.StoneHiddenMineSpendPickaxe,
        """{"amount":2}""",
        """{"error":"INSUFFICIENT_PICKAXE"}""",
        """stoneHiddenMineSpendPickaxe{"amount":2,"idempotencyKey":"k","secondsAgo":90}"""
    )]
    [InlineData(
        QueueItemType.StoneHiddenMineClearFloor,
        """{"expectedFloor":2}""",
        """{"idempotent":true}""",
        """stoneHiddenMineClearFloor{"expectedFloor":2,"idempotencyKey":"k"}"""
    )]
    [InlineData(
        QueueItemType.StoneAdd,
        """{"itemId":3001,"rarity":2}""",
        """{"ok":true,"items":[]}""",
        """stoneAdd{"itemId":3001,"rarity":2,"subOptions":[],"idempotencyKey":"k"}"""
    )]
    [InlineData(
        QueueItemType.HeroDictionaryClaim,
        """{"achievementId":"h"}""",
        """{"ok":true,"achievementId":"h","claimedAchievementIds":["h"],"starGemBalance":5}""",
        """heroDictionaryClaimReward{"achievementId":"h","idempotencyKey":"k"}"""
    )]
    public void Each_kind_of_message_calls_its_own_function(
        QueueItemType type,
        string payload,
        string answer,
        string told
    )
    {
        _server.Answer(answer);
        // Done means that the item is finished, not that it was granted: the refused exchange and
        // the lack of pickaxes end here too, and a floor answer with only "idempotent" is enough.
        Assert.Equal("done", End(type, payload));
        // Told holds the whole list of requests, so a second one would fail the case. That is why
        // the answer to the recorded run death says rewardClaimed: without it the game would ask
        // for the reward itself with another request.
        Assert.Equal(told, Told);
    }

    [Fact]
    public void What_the_server_says_of_gems_blessings_and_chocolates_is_taken_into_the_save()
    {
        Answered(
            QueueItemType.HeroDictionaryClaim,
            """{"achievementId":"h"}""",
            """{"ok":true,"achievementId":"h","claimedAchievementIds":["h"],"starGemBalance":5}"""
        );
        // The balance in the answer replaces the one in the save, so the save ends at 5 whatever
        // it held before, and the claimed id is noted in the local part.
        Assert.Equal((5, "h"), (_save.Server.starGem, Assert.Single(_save.Local.completedHeroDictionaryIds)));
        Answered(
            QueueItemType.BlessSetUnlock,
            """{"blessItemId":1021}""",
            """{"ok":true,"unlockedBlessItemIds":[1021]}"""
        );
        Assert.Contains(1021, _save.Server.unlockedBlessingItemIds);
        // 1001 must be there although the answer names only 1021, so the answer's list may not
        // simply replace the save's.
        Assert.Contains(1001, _save.Server.unlockedBlessingItemIds);
        Answered(
            QueueItemType.WalletMutatePersistentCurrency,
            """{"field":"chocolate","delta":-1}""",
            """{"ok":true,"chocolate":4,"permanentLevels":[{"type":"Hp","level":2}]}"""
        );
        Assert.Equal(4, _save.Server.chocolate);
    }

    [Fact]
    public void A_clear_opens_what_comes_after_it_and_is_paid()
    {
        Answered(
            QueueItemType.RunConfirmClear,
            """{"runId":"r","useV2":true,"claimReward":true}""",
            """{"ok":true,"highestNormalStageCleared":2,"rewardClaimed":true,"starSeedBalanceAfter":70}"""
        );
        Assert.Equal(2, _save.Server.highestNormalStageCleared);
        // The answer says nothing of this mode: it opens with the cleared stage. The star seeds
        // below are set to the balance that the answer gives, with nothing added up here.
        Assert.True(_save.Server.goldenGhoulModeUnlocked);
        Assert.Equal(70, _save.Server.starSeed);
    }

    /// <summary>Older releases have written the stage, and what was measured there, into the key.</summary>
    [Theory]
    [InlineData(
        "k",
        ""","route":{"chapterId":"main_002","stageIndex":3}"""
            + ""","metrics":{"playerHitCount":4,"bossDefeatElapsedMilliseconds":5000,"metricsComplete":true}"""
    )]
    [InlineData("route:main_002:0:3:measured:4:5000:k", "")]
    public void The_server_hears_of_a_stage_and_of_what_its_stars_depend_on(string key, string fields)
    {
        // Both cases must lead to this same route. In the old key the parts after "route" are
        // chapter main_002, difficulty 0 and stage 3, and those after "measured" are 4 hits and
        // 5000 milliseconds. The newer payload leaves the difficulty out, and it is sent as 0.
        const string Route = "\"route\":{\"chapterId\":\"main_002\",\"difficulty\":0,\"stageIndex\":3}";
        // The space after "r" keeps its quotation mark apart from the three that close the
        // literal. The added fields begin with a comma or are empty, so the result is valid JSON
        // either way.
        End(QueueItemType.RunConfirmClear, """{"runId":"r" """ + fields + "}", key);
        Assert.Contains(
            """gameCampaignConfirmClear{"runId":"r","""
                + Route
                + ""","metrics":{"playerHitCount":4,"bossDefeatElapsedMilliseconds":5000,"metricsComplete":true}}""",
            Told
        );
    }

    [Fact]
    public void Of_a_death_the_boss_is_told_first_and_what_the_server_has_not_paid_is_paid_here()
    {
        // Answers are used in the order in which they are queued: this one for the boss, the next
        // for the death. Answered adds the third, for the payment that the game asks for because
        // the death's answer doesn't mention rewardClaimed.
        _server.Answer("""{"ok":true,"counts":[],"unlockedBlessingItemIds":[1021,1022]}""");
        _server.Answer("""{"ok":true,"deathCount":6}""");
        Answered(
            QueueItemType.RunRecordDeath,
            """{"runId":"r","bossDefeated":true,"claimReward":true,"stageIndex":1,"clearedFloors":2}""",
            """{"ok":true,"entries":[{"currency":"StarSeed","amount":270}]}"""
        );
        Assert.Equal("gameStageBossKillRecord gameRunRecordDeath gameWalletMutateCurrency", _server.Asked);
        Assert.Contains("\"delta\":200", _server.Requests[2].Body);
        // The request asks for 200, but the save takes the balance of 270 that the answer names,
        // so the server's figure decides and not a sum made here. The death count likewise comes
        // from the second answer.
        Assert.Equal((270, 6), (_save.Server.starSeed, _save.Server.deathCount));
    }

    [Theory]
    [InlineData("", "done")]
    [InlineData("ERR_RUN_SESSION_PENDING", "waits")]
    public void A_run_that_is_refused_without_a_reason_is_refused_for_good(string reason, string end)
    {
        _server.Answer($$"""{"ok":false,"error":"{{reason}}"}""");
        // A refusal without a reason finishes the item as if it had been told, with no failed
        // delivery logged. A pending session is a matter of time, so that item stays queued.
        Assert.Equal(end, End(QueueItemType.RunRecordDeath, """{"runId":"r","stageIndex":1}"""));
    }

    [Fact]
    public void Whoever_waits_for_the_word_on_a_run_also_hears_that_it_can_not_be_told()
    {
        Task<RunVerdict> word = Game.Own<RunVerdicts>().Await("r");
        _server.Status = 400;
        _server.AnswerRaw("""{"ok":false,"error":{"code":"NOT_FOUND","message":"m"} }""");
        Assert.Equal("dead", End(QueueItemType.RunConfirmClear, """{"runId":"r"}"""));
        // A dead item isn't sent again, so without this word the waiting task could stay open. The
        // refusal carries the server's code and not its message.
        Assert.Equal("NOT_FOUND", _driver.Ask(_ => word).Refusal);
    }

    /// <summary>Older servers, and those that have switched the newer function off.</summary>
    [Theory]
    [InlineData(
        """{"ok":true,"data":{"ok":false,"error":"function_not_found"}}""",
        200,
        "gameRunConfirmClear gameRunConfirmBasicClear"
    )]
    [InlineData(
        """{"ok":false,"error":{"code":"FAILED_PRECONDITION","message":"feature flag is off"}}""",
        400,
        "gameRunConfirmClear gameRunConfirmBasicClear"
    )]
    [InlineData("""<html>Not here</html>""", 404, "gameRunConfirmClear gameRunConfirmBasicClear")]
    [InlineData("""{"ok":false,"error":{"code":"NOT_FOUND","message":"no such run"}}""", 404, "gameRunConfirmClear")]
    public void A_clear_counts_on_older_servers_too(string answer, int status, string asked)
    {
        _server.Status = status;
        // Called during each request, which is already counted by then. At the first the count is
        // 1 and the failing status stays; at the second it is 2, so the older function is answered
        // with 200.
        _server.Meanwhile = () =>
        {
            if (_server.Requests.Count > 1)
                _server.Status = 200;
        };
        _server.AnswerRaw(answer);
        End(QueueItemType.RunConfirmClear, """{"runId":"r","useV2":true,"claimReward":true}""");
        // Only the confirming functions are compared, so other requests don't matter. The last
        // case shows the limit: a 404 with a JSON error is about the run, so the older function
        // isn't asked, whereas a 404 with a web page is taken to mean that the function itself is
        // missing.
        Assert.Equal(
            asked,
            string.Join(
                ' ',
                _server
                    .Requests.Select(request => request.Function)
                    .Where(function => function.StartsWith("gameRunConfirm", StringComparison.Ordinal))
            )
        );
    }

    /// <param name="isNamedHere">The game has named its run; earlier versions left it to the server.</param>
    /// <param name="known">What the server says of the run that it knows, if it is asked.</param>
    /// <param name="end">What becomes of the message, then id and seed of the run that is played afterwards.</param>
    [Theory]
    [InlineData(true, GameManager.GameState.KarmaShop, """{"runId":"r","runSeed":4}""", "", "done r 4")]
    // Another run is taken over only by somebody who has just begun his own.
    [InlineData(true, GameManager.GameState.Camp, """{"runId":"s","runSeed":9}""", "", "done s 9")]
    [InlineData(true, GameManager.GameState.KarmaShop, """{"runId":"s","runSeed":9}""", "", "dead  0")]
    [InlineData(true, GameManager.GameState.Camp, """{"runId":""}""", "", "dead  0")]
    // Once the server named the runs. A run that it names a second time may have ended since.
    [InlineData(false, GameManager.GameState.Camp, """{"runId":"s","runSeed":9}""", "", "done s 9")]
    [InlineData(
        false,
        GameManager.GameState.Camp,
        """{"runId":"s","runSeed":9,"idempotent":true}""",
        """{"ok":true,"runInProgress":true,"serverRunId":"s"}""",
        "done s 9"
    )]
    [InlineData(
        false,
        GameManager.GameState.Camp,
        """{"runId":"s","runSeed":9,"idempotent":true}""",
        """{"ok":true,"runInProgress":false,"serverRunId":"s"}""",
        "done  0"
    )]
    public void The_run_that_is_played_is_the_one_that_was_paid_for(
        bool isNamedHere,
        GameManager.GameState state,
        string answer,
        string known,
        string end
    )
    {
        // The game is already playing the run that the named payload below speaks of: id "r", seed
        // 4 and karma seed 5 agree in both.
        ActiveRunData run = _save.ActiveRun;
        run.runInProgress = true;
        run.runId = "r";
        run.runSeed = 4;
        run.normalStageIndex = 0;
        run.karmaRng = new()
        {
            seed = 5,
            catalogVersion = "1",
            algorithmVersion = "1",
        };
        _driver.Find<GameManager>().SetState(state);
        // Puts ok and maxSatiety behind the opening brace, which turns {"runId":""} into
        // {"ok":true,"maxSatiety":50,"runId":""}. Replace changes every opening brace it finds, so
        // an answer in these cases may have only one.
        _server.Answer(answer.Replace("{", """{"ok":true,"maxSatiety":50,""", StringComparison.Ordinal));
        if (known.Length > 0)
            _server.Answer(known);
        string result = End(
            QueueItemType.WalletSpendSatiety,
            isNamedHere
                ? """{"clientRunSessionVersion":1,"amount":10,"normalStageIndex":0"""
                    + ""","clientRunId":"r","clientRunSeed":4,"clientKarmaRngSeed":5}"""
                : """{"amount":10}"""
        );
        _driver.Run(0.1f);
        // When the run has been dropped its id is empty and its seed 0, hence the two spaces
        // before the 0 in those cases. A run that was paid for shows the id and seed that the
        // server confirmed.
        Assert.Equal(end, $"{result} {_save.ActiveRun.runId} {_save.ActiveRun.runSeed}");
    }

    /// <summary>There is no screen yet that could tell it, and no camp to go home to.</summary>
    [Fact]
    public void A_run_that_is_refused_at_the_title_is_over()
    {
        (_save.ActiveRun.runInProgress, _save.ActiveRun.runId) = (true, "r");
        _driver.Find<GameManager>().SetState(GameManager.GameState.Title);
        _server.Answer("""{"ok":false,"error":"ERR_NOT_ENOUGH_SATIETY","maxSatiety":50}""");
        End(
            QueueItemType.WalletSpendSatiety,
            """{"clientRunSessionVersion":1,"amount":10,"clientRunId":"r","clientRunSeed":4,"clientKarmaRngSeed":5}"""
        );
        // Half a second in which a way home, if one had been started, would show itself. The run
        // has to be over without any transition.
        _driver.Run(0.5f);
        Assert.Equal((false, false), (_save.ActiveRun.runInProgress, _driver.Find<GameManager>().onTransition));
    }

    [Theory]
    [InlineData("clear", "live", """{"ok":true,"data":{"eventId":"e","attemptId":"t","result":"clear"}}""", "done")]
    [InlineData("clear", "qa", "", "waits")]
    [InlineData("fled", "live", "", "kept INVALID_SAVED_RESULT")]
    [InlineData(
        "clear",
        "live",
        """{"ok":true,"data":{"eventId":"e","attemptId":"other","result":"clear"}}""",
        "waits UNCONFIRMED_RESULT_RESPONSE"
    )]
    [InlineData("clear", "live", """{"ok":false,"error":{"code":"PERMISSION_DENIED"}}""", "kept PERMISSION_DENIED:")]
    [InlineData("clear", "live", """{"ok":false,"error":{"code":"INTERNAL"}}""", "waits INTERNAL:")]
    public void The_result_of_a_raid_is_never_thrown_away(string result, string channel, string answer, string end)
    {
        // Settles the channel without loading it. After this "live" counts as the game's own and
        // "qa" doesn't, so the qa result just waits and no error is noted on it.
        ReleaseChannelContext.ResolveWithDefaultAfterLoadFailure();
        if (answer.Length > 0)
            _server.AnswerRaw(answer);
        int told = 0;
        DurableOutboundQueue.OnBorderBlockadeSubmitSucceeded += (_, _) => told++;
        // Two dollar signs make two braces the placeholder. The space between the last two braces
        // is needed, since two together would not be accepted as plain text.
        string payload =
            $$"""{"eventId":"e","releaseChannel":"{{channel}}","request":{"attemptId":"t" """
            + $$""","result":"{{result}}","idempotencyKey":"k"} }""";
        string became = End(QueueItemType.BorderBlockadeSubmitRun, payload);
        QueueItem? left = DurableOutboundQueue.SnapshotForUid("a").SingleOrDefault();
        // A suspended item is still queued but no longer tried, which End can't tell from a
        // waiting one, so it is named "kept" here. TrimEnd takes off the space that remains when
        // there is no lastError, as after "done".
        Assert.Equal(end, $"{(left is { retrySuspended: true } ? "kept" : became)} {left?.lastError}".TrimEnd());
        // Success is announced only when the answer repeats the event, attempt and result. With
        // attempt "other" instead of "t" the item waits and no handler is called.
        Assert.Equal(end == "done" ? 1 : 0, told);
    }

    /// <param name="detail">Says more than the code and the status, and so decides where there is one.</param>
    [Theory]
    [InlineData(QueueItemType.WalletMutateCurrency, "INTERNAL", 500, "", "waits")]
    [InlineData(QueueItemType.WalletMutateCurrency, "FAILED_PRECONDITION", 412, "", "waits")]
    [InlineData(QueueItemType.WalletMutateCurrency, "NOT_FOUND", 404, "", "dead")]
    [InlineData(QueueItemType.WalletMutateCurrency, "X", 400, "", "dead")]
    [InlineData(QueueItemType.ShopExecuteExchange, "FAILED_PRECONDITION", 412, "ERR_EXCHANGE_CLOSED", "dead")]
    [InlineData(QueueItemType.ShopExecuteExchange, "FAILED_PRECONDITION", 412, "FEATURE_DISABLED", "waits")]
    [InlineData(
        QueueItemType.HeroDictionaryClaim,
        "FAILED_PRECONDITION",
        412,
        "ERR_HERO_DICTIONARY_REQUIREMENTS_NOT_MET",
        "dead"
    )]
    [InlineData(QueueItemType.WalletSpendSatiety, "FAILED_PRECONDITION", 412, "ERR_NORMAL_STAGE_LOCKED", "dead")]
    [InlineData(QueueItemType.WalletSpendSatiety, "FAILED_PRECONDITION", 400, "FEATURE_DISABLED", "waits")]
    public void A_refusal_ends_a_message_only_when_it_is_meant_for_good(
        QueueItemType type,
        string code,
        int status,
        string detail,
        string end
    )
    {
        _server.Status = status;
        // The same code and status can end differently: with 412 FAILED_PRECONDITION,
        // ERR_EXCHANGE_CLOSED ends an exchange while FEATURE_DISABLED lets it wait. Without a
        // detail, code and status decide, so NOT_FOUND with 404 is final and INTERNAL with 500 is
        // not. Spaces part the closing braces because two in a row would be read as the end of a
        // placeholder.
        _server.AnswerRaw(
            $$"""{"ok":false,"error":{"code":"{{code}}","message":"m","details":{"code":"{{detail}}"} } }"""
        );
        // Each payload has to be acceptable for its kind, or the item would die before it is sent
        // and the server's refusal would not be tested. The satiety spend sets
        // suppressRunIdAssignment, and so gets by without a run id or seeds.
        string payload = type switch
        {
            QueueItemType.ShopExecuteExchange => """{"exchangeId":"e","quantity":1}""",
            QueueItemType.HeroDictionaryClaim => """{"achievementId":"h"}""",
            QueueItemType.WalletSpendSatiety => """{"suppressRunIdAssignment":true,"amount":1}""",
            _ => """{"currency":"StarSeed","delta":1}""",
        };
        Assert.Equal(end, End(type, payload));
    }

    /// <summary>
    /// What is wrong here lies in the item itself: broken JSON, a missing or blank id, an absent
    /// amount or quantity, a run session without its run, or a kind that can't be delivered. Trying
    /// again would change nothing, so the item is given up at the first flush.
    /// </summary>
    [Theory]
    [InlineData(QueueItemType.WalletMutateCurrency, "{")]
    [InlineData(QueueItemType.StoneAdd, """{"itemId":0}""")]
    [InlineData(QueueItemType.DailyGiftClaim, "{}")]
    [InlineData(QueueItemType.HeroDictionaryClaim, """{"achievementId":" "}""")]
    [InlineData(QueueItemType.ShopExecuteExchange, """{"exchangeId":"e"}""")]
    [InlineData(QueueItemType.CampaignClaimStarRewards, "{}")]
    [InlineData(QueueItemType.StoneHiddenMineSpendPickaxe, "{}")]
    [InlineData(QueueItemType.WalletSpendSatiety, """{"clientRunSessionVersion":1,"amount":10}""")]
    [InlineData((QueueItemType)40, "{}")]
    public void A_message_that_can_never_succeed_is_not_sent(QueueItemType type, string payload)
    {
        Assert.Equal("dead", End(type, payload));
        // Functions with Get or SeedIfEmpty in their names are let through, since they don't
        // deliver the item. Any other request would mean that it was sent after all.
        Assert.DoesNotContain(_server.Requests, request =>
            !request.Function.Contains("Get") && !request.Function.Contains("SeedIfEmpty")
        );
    }

    string Told => string.Join(' ', _server.Requests.Select(request => request.Function + request.Body));

    void Answered(QueueItemType type, string payload, string answer)
    {
        _server.Answer(answer);
        // The kind serves as the key, so items that one test sends through here have different
        // keys as long as their kinds differ.
        Assert.Equal("done", End(type, payload, $"{type}"));
    }

    /// <returns>"done", "waits" or "dead".</returns>
    string End(QueueItemType type, string payload, string key = "k")
    {
        var item = new QueueItem
        {
            uid = "a",
            type = type,
            idempotencyKey = key,
            payloadJson = payload,
        };
        Assert.True(DurableOutboundQueue.Enqueue(item));
        // Read after Enqueue, so that it is the time of the first try. A later time than this
        // means that a try has failed and the item waits for the next.
        long due = item.nextAttemptUnixMs;
        // Enqueue has stamped the item with the present, so this makes it 90,000 milliseconds old,
        // and requests that tell the age say "secondsAgo":90.
        item.createdAtUnixMs -= SecondsAgo * 1000;
        _driver.FinishSaving();
        // Not awaited: the steps below carry it on, and they stop as soon as the fate of this one
        // item is known, even if the flush still has other work.
        DurableOutboundQueue.TryFlushAsync("a");
        _driver.StepUntil(
            () => !DurableOutboundQueue.IsStillQueued(item) || item.nextAttemptUnixMs > due || item.retrySuspended,
            maxSeconds: 5
        );
        // A dead item and a finished one have both left the queue, and only the logged error tells
        // them apart, so it is looked for first. RemoveAll also takes it out of the log, so it
        // can't be counted against the next item of the same test.
        bool isDead = _driver.Log.Errors.RemoveAll(error => error.Contains("can't be delivered")) > 0;
        return isDead ? "dead"
            : DurableOutboundQueue.IsStillQueued(item) ? "waits"
            : "done";
    }
}
