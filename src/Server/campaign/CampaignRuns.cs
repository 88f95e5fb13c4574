namespace Server;

/// <summary>Starts and ends runs on the stages of the campaign.</summary>
static class CampaignRuns
{
    [Function("gameCampaignGetProgress")]
    static CampaignGetProgressResponse GetProgress(Account account) =>
        new()
        {
            ok = true,
            campaignProgress = Campaign.Of(account),
            objectiveCatalog = Chapters.Catalog(account),
            etag = Journey.Of(account).Tag,
        };

    /// <summary>Starts a run. Runs have their own ids, so a repeated request doesn't start a second one.</summary>
    [Function("gameCampaignStartRun", KnowsRepeats = true)]
    static CampaignStartRunResponse Start(Account account, CampaignStartRunRequest asked)
    {
        var wish = new RunWish(
            asked.route ?? new(),
            asked.amount,
            asked.selectedCharacterType,
            // A repeated request that names no run is known by its key, or the player would pay twice.
            asked.clientRunId.Length > 0
                ? asked.clientRunId
                : asked.idempotencyKey,
            asked.clientRunSeed,
            asked.clientKarmaRngSeed,
            asked.rewardMultiplier,
            Scale: 1,
            IsListed: false,
            asked.secondsAgo
        );
        (Run? run, string refusal, bool isKnown) = Runs.Open(account, wish);
        CampaignStartRunResponse answer = Stamina.Tell<CampaignStartRunResponse>(account, refusal, run);
        answer.campaignProgress = Campaign.Of(account);
        answer.route = run?.route;
        answer.rewardScale = run?.scale ?? 0;
        answer.etag = Journey.Of(account).Tag;
        answer.idempotent = isKnown;
        return answer;
    }

    /// <summary>
    /// Confirms that a stage was cleared. Star seeds aren't paid here: the device claims them in a separate request.
    /// </summary>
    [Function("gameCampaignConfirmClear")]
    static CampaignConfirmClearResponse ConfirmClear(Account account, CampaignConfirmClearRequest asked)
    {
        if (Journey.Of(account).Find(account, asked.runId) is not { } run)
            return new() { error = Runs.NotYet };
        if (!run.route.IsSame(asked.route))
            return new() { error = Runs.OtherStage };
        bool isKnown = run.clear is not null;
        if (RunEnds.Clear(account, run, asked.metrics, out string refusal) is not { } clear)
            return new() { error = refusal };
        return new()
        {
            ok = true,
            route = asked.route,
            campaignProgress = Campaign.Of(account),
            awardedStars = clear.newStars,
            newlyUnlockedTrackKeys = clear.unlocked,
            etag = Journey.Of(account).Tag,
            idempotent = isKnown,
            serverRewardClaimed = clear.isFirst,
        };
    }

    /// <inheritdoc cref="RunEnds.RecordDeath"/>
    [Function("gameCampaignRecordDeath", "idempotencyKey", "clearedFloors")]
    static RunRecordDeathV3Response RecordDeath(Account account, CampaignRecordDeathRequest asked) =>
        RunEnds.Lose(account, Journey.Of(account).Find(account, asked.runId), asked.clearedFloors, claimsReward: true);
}
