namespace OutGame.IAP;

/// <summary>
/// How the player's last runs have ended, as one entry, until the server has heard of it. It is kept in the save.
/// </summary>
sealed class OfferRunEnds
{
    /// <summary>A run that has ended since the server was asked, so that it must be told the next time.</summary>
    RunEnd? _later;
    bool _isAsking;

    static LocalData Local => SaveLoadDataManager.Instance.Local;

    /// <param name="stage">The number of the stage, from 1; 0 for an unknown one.</param>
    public void Add(bool hasFallen, int stage)
    {
        var end = new RunEnd(hasFallen, stage, $"{Guid.NewGuid():N}");
        Keep(Join(Read(), end));
        if (_isAsking)
            _later = Join(_later, end);
    }

    /// <summary>Writes into a question how the last runs have ended.</summary>
    /// <returns>False when none has ended since the last answer.</returns>
    public bool Tell(IapLimitedOfferSyncRequest question)
    {
        _isAsking = true;
        // After a special mode, it is told the next time.
        if (question.specialModeReturn || Read() is not { } end)
            return false;
        question.isLegitimateCampReturn = true;
        question.didNormalRunEnd = true;
        question.didNormalRunEndInDeath = end.HasFallen;
        question.deathEventId = end.HasFallen ? end.Id : "";
        question.lastDeathStageNumber = end.HasFallen ? end.Stage : 0;
        return true;
    }

    /// <summary>The server has answered. Only a run that has ended meanwhile is kept.</summary>
    public void Told() => Keep(_later);

    /// <summary>Ends the question. Without an answer that counts, the run stays in the save for the next one.</summary>
    public void Drop()
    {
        _isAsking = false;
        _later = null;
    }

    static RunEnd Join(RunEnd? before, RunEnd end) =>
        before is null ? end : new(before.HasFallen || end.HasFallen, Math.Max(before.Stage, end.Stage), before.Id);

    static RunEnd? Read() =>
        Local.limitedPackagePendingNormalRunEnd
            ? new(
                Local.limitedPackagePendingNormalRunEndedInDeath,
                Math.Max(0, Local.limitedPackagePendingNormalRunEndStageNumber),
                Local.limitedPackagePendingNormalRunEndEventId
            )
            : null;

    static void Keep(RunEnd? end)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        LocalData local = save.Local;
        local.limitedPackagePendingNormalRunEnd = end is not null;
        local.limitedPackagePendingNormalRunEndedInDeath = end is { HasFallen: true };
        local.limitedPackagePendingNormalRunEndStageNumber = end?.Stage ?? 0;
        local.limitedPackagePendingNormalRunEndEventId = end?.Id ?? "";
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    sealed record RunEnd(bool HasFallen, int Stage, string Id);
}
