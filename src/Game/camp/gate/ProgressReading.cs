using OutGame.Auth;

/// <summary>
/// Asks the server how far the player has come, from time to time while he is in the camp, so that he needn't wait for
/// the answer at the gate.
/// </summary>
sealed class ProgressReading(StairGate gate)
{
    const float PauseSeconds = 20;

    /// <summary>The newest question.</summary>
    Task? _asked;
    double _nextRead;

    public static bool IsProgressKnown =>
        CampaignProgressService.CanOpenStageSelection() && !CampaignProgressService.NeedsLegacyHnscSynchronization();

    public void ReadAhead()
    {
        if (!gate.Clock.IsRealOver(_nextRead))
            return;
        _nextRead = gate.Clock.RealTime + PauseSeconds;
        if (
            _asked is { IsCompleted: false }
            || AuthRuntimeContext.Uid.Length == 0
            || IsProgressKnown && !CampaignProgressService.IsReadOwed && StageBossKillService.HasAuthoritativeCounts
        )
            return;
        _asked = CampaignProgressService.ReadAheadAsync();
    }

    /// <summary>For a player who waits. If a question is under way, he waits for that one.</summary>
    public Task Read() =>
        _asked = _asked is { IsCompleted: false } underWay ? underWay : CampaignProgressService.RefreshAsync();
}
