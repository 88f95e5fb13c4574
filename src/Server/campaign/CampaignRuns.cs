namespace Server;

/// <summary>Runs on chosen stages of the campaign.</summary>
static class CampaignRuns
{
    [Function("gameCampaignGetProgress")]
    static CampaignGetProgressResponse GetProgress(Account account) =>
        new() { ok = true, campaignProgress = Campaign.Of(account), objectiveCatalog = Campaign.Catalog(account), etag = Journey.Of(account).Tag };

    [Function("gameCampaignStartRun", Again = nameof(TellAgain), Fresh = "campaignProgress")]
    static CampaignStartRunResponse Start(Account account, CampaignStartRunRequest asked)
    {
        var wish = new RunWish(asked.route ?? new(), asked.amount, asked.selectedCharacterType, asked.clientRunId, asked.clientRunSeed, asked.clientKarmaRngSeed, asked.rewardMultiplier, 1);
        (Run? run, string refusal) = Runs.Open(account, wish);
        CampaignStartRunResponse answer = Stamina.Tell<CampaignStartRunResponse>(account, refusal, run);
        (answer.route, answer.rewardScale) = (run?.route, run?.scale ?? 0);
        return TellAgain(account, answer);
    }

    static CampaignStartRunResponse TellAgain(Account account, CampaignStartRunResponse first)
    {
        (first.campaignProgress, first.etag) = (Campaign.Of(account), Journey.Of(account).Tag);
        return first;
    }

    /// <summary>Star seeds are left to the device, which claims them afterwards.</summary>
    [Function("gameCampaignConfirmClear")]
    static CampaignConfirmClearResponse ConfirmClear(Account account, CampaignConfirmClearRequest asked)
    {
        Run? run = Journey.Of(account).Find(account, asked.runId);
        if (run is not null && !IsSame(run.route, asked.route)) return new() { error = Runs.OtherStage };
        bool isKnown = run?.clear is not null;
        if (Runs.Clear(account, run, asked.metrics, out StageClear? clear) is { Length: > 0 } refusal) return new() { error = refusal };
        return new()
        {
            ok = true, route = asked.route, campaignProgress = Campaign.Of(account), awardedStars = clear?.newStars ?? 0, newlyUnlockedTrackKeys = clear?.unlocked, etag = Journey.Of(account).Tag, idempotent = isKnown,
        };
    }

    [Function("gameCampaignRecordDeath")]
    static RunRecordDeathV3Response RecordDeath(Account account, CampaignRecordDeathRequest asked) => Runs.Lose(account, Journey.Of(account).Find(account, asked.runId), asked.clearedFloors, claimsReward: true);

    static bool IsSame(CampaignStageRoute one, CampaignStageRoute? other) => other is not null && one.chapterId == other.chapterId && one.difficulty == other.difficulty && one.stageIndex == other.stageIndex;
}
