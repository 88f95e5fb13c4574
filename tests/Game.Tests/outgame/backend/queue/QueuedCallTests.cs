using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>What the server is told by each kind of item, and what becomes of it then.</summary>
public sealed class QueuedCallTests : IDisposable
{
    const string Granted = """{"ok":true}""", Refused = """{"ok":false,"error":"NO"}""";

    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly InstantServer _server = new();
    readonly SaveLoadDataManager _save;

    public QueuedCallTests()
    {
        _save = _driver.Find<SaveLoadDataManager>();
        _save.InitializeFromLocal();
        FirebaseHttpClient.SetInstanceForTests(_server);
        AuthRuntimeContext.Instance.SetSession(new() { FirebaseUser = new("a", _ => Task.FromResult<string?>("a")) });
    }

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(QueueItemType.RunRecordDeath, """{"runId":"r","claimReward":true,"stageIndex":1,"clearedFloors":3,"rewardMultiplier":2}""", """{"ok":true,"rewardClaimed":true,"starSeedBalanceAfter":7}""", """gameRunRecordDeath{"runId":"r","idempotencyKey":"k","claimReward":true,"stageIndex":1,"clearedFloors":3,"rewardMultiplier":2}""")]
    [InlineData(QueueItemType.RunRecordClear, """{"runId":"r","stageIndex":1}""", Granted, """gameRunRecordClear{"runId":"r","stageIndex":1,"idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.ProgressRecordChapterClear, """{"runId":"r","chapterIndex":2}""", Granted, """progressRecordChapterClear{"chapterIndex":2,"runId":"r","idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.RunConfirmClear, """{"runId":"r","clearedStageIndex":1,"useV2":true,"claimReward":true,"rewardMultiplier":-3}""", Granted, """gameRunConfirmClear{"runId":"r","clearedStageIndex":1,"claimReward":true,"rewardMultiplier":1,"appVersion":"(version)"}""")]
    [InlineData(QueueItemType.WalletMutateCurrency, """{"currency":"StarSeed","delta":5,"reason":"x"}""", Granted, """gameWalletMutateCurrency{"currency":"StarSeed","delta":5,"reason":"x","idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.WalletSpendSatiety, """{"clientRunSessionVersion":1,"amount":10,"clientRunId":"r","clientRunSeed":4,"clientKarmaRngSeed":5,"rewardScale":0}""", """{"ok":true,"runId":"r","maxSatiety":50}""", """gameWalletSpendSatiety{"amount":10,"selectedCharacterType":0,"suppressRunIdAssignment":false,"normalStageIndex":-1,"clientRunId":"r","clientRunSeed":4,"clientKarmaRngSeed":5,"rewardMultiplier":1,"rewardScale":1,"idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.WalletAddSatiety, """{"amount":5,"source":"ad"}""", """{"ok":true,"maxSatiety":50}""", """gameWalletAddSatiety{"amount":5,"source":"ad","idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.WalletSpendKey, """{"keyType":"golden_key","amount":1,"source":"x"}""", Granted, """walletSpendKey{"keyType":"goldenKey","amount":1,"source":"x","idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.WalletAddKey, """{"keyType":"rootKey","amount":1,"source":"x"}""", Granted, """gameWalletAddKey{"keyType":"rootKey","amount":1,"source":"x","idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.WalletUseReviveAd, "{}", Granted, """walletUseReviveAd{"idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.InventoryGrantItems, """{"itemId":"i","amount":2,"reason":"x"}""", """{"entries":[]}""", """gameInventoryGrantItems{"grants":[{"itemId":"i","count":2}],"reason":"x","idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.BlessSetUnlock, """{"blessItemId":1021}""", Granted, """blessSetUnlock{"blessItemId":1021,"unlocked":true,"idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.AstraUpgradeStat, """{"statType":" ATK "}""", Granted, """gameAstraUpgradeStat{"statType":"attack","idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.RunBeginEventAttempt, """{"attemptId":"t","mode":"Classic","level":2,"rewardMultiplier":1,"entryCostType":"goldenKey","entryCostAmount":1}""", Granted, """runBeginEventAttempt{"attemptId":"t","mode":"Classic","level":2,"rewardMultiplier":1,"entryCostType":"goldenKey","entryCostAmount":1}""")]
    [InlineData(QueueItemType.QuestClaimMilestone, """{"dailyId":"d"}""", Granted, """questClaimMilestone{"idempotencyKey":"k","progressEntries":[],"clientUtcOffsetMinutes":0}""")]
    [InlineData(QueueItemType.QuestClaimSingle, """{"dailyId":"d","questId":"q","progressEntries":[{"questId":"q","progress":3}]}""", Granted, """questClaimReward{"questId":"q","idempotencyKey":"k","progressEntries":[{"questId":"q","progress":3}],"clientUtcOffsetMinutes":0}""")]
    [InlineData(QueueItemType.QuestClaimAll, """{"dailyId":"d","signature":9}""", Granted, """questClaimAll{"idempotencyKey":"k","progressEntries":[],"clientUtcOffsetMinutes":0}""")]
    [InlineData(QueueItemType.MailClaimSingle, """{"mailId":"border_blockade_settlement_1"}""", Granted, """borderBlockadeSettlementClaimMail{"mailId":"border_blockade_settlement_1","idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.PassClaimAll, """{"passId":"p"}""", Granted, """gamePassClaimAll{"passId":"p","idempotencyKey":"k","appVersion":""}""")]
    [InlineData(QueueItemType.AchievementClaim, """{"achievementId":"x","tierOrder":2}""", Granted, """gameAchievementClaimTier{"achievementId":"x","tierOrder":2,"catalogId":"default","idempotencyKey":"k","progressEntries":[],"clientTimestampTicks":0}""")]
    [InlineData(QueueItemType.MembershipClaimStarGem, "{}", Granted, """gameMembershipClaimDailyStarGem{"idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.DailyGiftClaim, """{"seasonId":"s","day":3}""", Granted, """dailyClaimReward{"seasonId":"s","day":3,"idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.WalletMutatePersistentCurrency, """{"field":"chocolate","delta":-1,"reason":"x"}""", Granted, """gameWalletMutatePersistentCurrency{"field":"chocolate","delta":-1,"reason":"x","idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.ShopExecuteExchange, """{"exchangeId":"e","pageId":"p","quantity":2,"totalCost":50}""", Refused, """gameShopExecuteExchange{"exchangeId":"e","pageId":"p","slotIndex":0,"quantity":2,"idempotencyKey":"k","appVersion":"(version)","currencyAccountId":""}""")]
    [InlineData(QueueItemType.CampaignClaimStarRewards, """{"rewardIds":["s"]}""", Granted, """campaignClaimStarRewards{"idempotencyKey":"k","rewardIds":["s"]}""")]
    [InlineData(QueueItemType.CampaignRecordDeath, """{"runId":"r","rewardStageOrder":3,"stageTotalFloors":10,"clearedFloors":4,"rewardMultiplier":1}""", """{"ok":true,"rewardClaimed":true}""", """gameCampaignRecordDeath{"runId":"r","idempotencyKey":"k","route":{"chapterId":"","difficulty":0,"stageIndex":0},"rewardStageOrder":3,"stageTotalFloors":10,"clearedFloors":4,"rewardMultiplier":1}""")]
    [InlineData(QueueItemType.SweepTicketClaimPackageDailySupply, "{}", Granted, """gameSweepTicketClaimPackageDailySupply{"idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.StoneHiddenMineSpendPickaxe, """{"amount":2}""", """{"error":"INSUFFICIENT_PICKAXE"}""", """stoneHiddenMineSpendPickaxe{"amount":2,"idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.StoneHiddenMineClearFloor, """{"expectedFloor":2}""", """{"idempotent":true}""", """stoneHiddenMineClearFloor{"expectedFloor":2,"idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.StoneAdd, """{"itemId":3001,"rarity":2}""", """{"ok":true,"items":[]}""", """stoneAdd{"itemId":3001,"rarity":2,"subOptions":[],"idempotencyKey":"k"}""")]
    [InlineData(QueueItemType.HeroDictionaryClaim, """{"achievementId":"h"}""", """{"ok":true,"achievementId":"h","claimedAchievementIds":["h"],"starGemBalance":5}""", """heroDictionaryClaimReward{"achievementId":"h","idempotencyKey":"k"}""")]
    public void Each_kind_is_told_in_its_own_way(QueueItemType type, string payload, string answer, string told)
    {
        _server.Answer(answer);
        Assert.Equal("done", End(type, payload));
        Assert.Equal(told, Told);
    }

    /// <summary>The first that fits a refusal decides.</summary>
    [Theory]
    [InlineData(QueueItemType.WalletMutateCurrency, "INTERNAL", 500, "", "waits")]
    [InlineData(QueueItemType.WalletMutateCurrency, "FAILED_PRECONDITION", 412, "", "waits")]
    [InlineData(QueueItemType.WalletMutateCurrency, "NOT_FOUND", 404, "", "dead")]
    [InlineData(QueueItemType.WalletMutateCurrency, "X", 400, "", "dead")]
    [InlineData(QueueItemType.ShopExecuteExchange, "FAILED_PRECONDITION", 412, "ERR_EXCHANGE_CLOSED", "dead")]
    [InlineData(QueueItemType.ShopExecuteExchange, "FAILED_PRECONDITION", 412, "FEATURE_DISABLED", "waits")]
    [InlineData(QueueItemType.HeroDictionaryClaim, "FAILED_PRECONDITION", 412, "ERR_HERO_DICTIONARY_REQUIREMENTS_NOT_MET", "dead")]
    [InlineData(QueueItemType.WalletSpendSatiety, "FAILED_PRECONDITION", 412, "ERR_NORMAL_STAGE_LOCKED", "dead")]
    [InlineData(QueueItemType.WalletSpendSatiety, "FAILED_PRECONDITION", 400, "FEATURE_DISABLED", "waits")]
    public void A_refusal_ends_an_item_only_when_it_is_meant_for_good(QueueItemType type, string code, int status, string detail, string end)
    {
        _server.Status = status;
        _server.AnswerRaw($$"""{"ok":false,"error":{"code":"{{code}}","message":"m","details":{"code":"{{detail}}"} } }""");
        string payload = type switch
        {
            QueueItemType.ShopExecuteExchange => """{"exchangeId":"e","quantity":1}""",
            QueueItemType.HeroDictionaryClaim => """{"achievementId":"h"}""",
            QueueItemType.WalletSpendSatiety => """{"suppressRunIdAssignment":true,"amount":1}""",
            _ => """{"currency":"StarSeed","delta":1}""",
        };
        Assert.Equal(end, End(type, payload));
    }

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
    public void What_can_never_succeed_is_not_sent(QueueItemType type, string payload)
    {
        Assert.Equal("dead", End(type, payload));
        Assert.DoesNotContain(_server.Requests, request => !request.Function.StartsWith("walletGet", StringComparison.Ordinal));
    }

    string Told => string.Join(' ', _server.Requests.Select(request => request.Function + request.Body));

    /// <returns>"done", "waits" or "dead".</returns>
    string End(QueueItemType type, string payload, string key = "k")
    {
        var item = new QueueItem { uid = "a", type = type, idempotencyKey = key, payloadJson = payload };
        Assert.True(DurableOutboundQueue.Enqueue(item));
        _driver.FinishSaving();
        DurableOutboundQueue.TryFlushAsync("a");
        _driver.StepUntil(() => !DurableOutboundQueue.IsStillQueued(item) || item.nextAttemptUnixMs > item.createdAtUnixMs || item.retrySuspended, maxSeconds: 5);
        bool isDead = _driver.Log.Errors.RemoveAll(error => error.Contains("can't be delivered")) > 0;
        return isDead ? "dead" : DurableOutboundQueue.IsStillQueued(item) ? "waits" : "done";
    }
}
