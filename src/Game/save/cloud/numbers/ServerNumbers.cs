/*
 * Writes the server's numbers into the save's ServerAuthorityData, partly directly and partly
 * through the services that are called. Take is the way in, and skips a group if its flag or null
 * check says that the answer lacks it. Whether a smaller number may win is settled once, at
 * construction, and Newer applies that. Nothing is saved here: ServerSnapshot.Apply asks for that
 * afterwards.
 */
using OutGame.Backend;

/// <summary>Takes over how far the server says that the player has come.</summary>
/// <param name="isSetBack">The server's operators have set the account back, so smaller numbers count too.</param>
sealed class ServerNumbers(SaveLoadDataManager save, SaveSnapshotServerFields told, bool isSetBack)
{
    readonly ServerAuthorityData _known = save.Server;

    /// <summary>Smaller numbers don't count while the server hasn't heard of all runs.</summary>
    readonly bool _onlyRises = !isSetBack && DurableOutboundQueue.IsAnyRunUntold(save.Identity.Owner);

    /// <param name="appliesHighest">Whether the number of cleared stages is taken too.</param>
    /// <param name="asked">When the server was asked for them.</param>
    public void Take(bool appliesHighest, ReadTicket asked)
    {
        if (told.hasCampaignProgress)
            CampaignProgressService.Take(told.campaignProgress, asked);
        // After a setback the number is taken even if the caller didn't ask for it, or the old
        // progress would stay. It never goes below -1.
        if (told.hasHighestNormalStageCleared && (isSetBack || appliesHighest))
            CampaignProgressService.ApplyConfirmedHighestNormalStageCleared(
                Math.Max(-1, Newer(_known.highestNormalStageCleared, told.highestNormalStageCleared))
            );
        CampaignProgressService.NotifyHighestNormalStageClearedChanged();
        save.BestFloors.Take(told.bestSurviveFloorsByStage, replacesAll: isSetBack && told.hasBestSurviveFloorsByStage);
        if (told.hasAstraLevels)
            AstraManager.Instance.TakeLevels(told.astraAttackLevel, told.astraHpLevel);
        if (told.runStats is { } runs)
            TakeRuns(runs);
        if (told.hasServerProgress)
            TakeModes();
    }

    /// <summary>
    /// With 7 here and 5 there, the result is 7 while runs are untold, and otherwise 5.
    /// </summary>
    int Newer(int here, int there) => _onlyRises ? Math.Max(here, there) : there;

    void TakeRuns(SaveSnapshotRunStats runs)
    {
        _known.deathCount = Newer(_known.deathCount, Math.Max(0, runs.deathCount));
        _known.clearCount = Newer(_known.clearCount, Math.Max(0, runs.clearCount));
        _known.chapterClearCount = Newer(_known.chapterClearCount, Math.Max(0, runs.chapterClearCount));
        _known.highestChapterCleared = Newer(_known.highestChapterCleared, Math.Max(-1, runs.highestChapterCleared));
    }

    void TakeModes()
    {
        foreach (LevelMode mode in SpecialMode.All.OfType<LevelMode>())
            mode.Take(mode.Read(told), Newer);
        if (told.hasAstraAcknowledgedMilestoneTotalLevel)
            _known.astraAcknowledgedMilestoneTotalLevel = Newer(
                _known.astraAcknowledgedMilestoneTotalLevel,
                Math.Clamp(told.astraAcknowledgedMilestoneTotalLevel, 0, AstraManager.MaxTotalLevel)
            );
        // A yes from the server always counts. A no clears the one here only if numbers may fall.
        if (told.hasEpicEquipLimitedPackageEligible)
            _known.epicEquipLimitedPackageEligible =
                told.epicEquipLimitedPackageEligible || _onlyRises && _known.epicEquipLimitedPackageEligible;
        // The order matters: without the flag nothing is taken, and the server is told only if
        // TakeChallenges returns true.
        if (
            told.hasChallengeBestFloors
            && save.BestFloors.TakeChallenges(told.challengeBestFloors, replacesAll: isSetBack)
        )
            ToldProgress.Tell();
        // Unlike the best floors, this is replaced even without a setback, once no run is untold.
        if (told.hasClassicCheckpointClaimedThrough)
            save.BestFloors.TakePaidThrough(told.classicCheckpointClaimedThrough, replacesAll: !_onlyRises);
    }
}
