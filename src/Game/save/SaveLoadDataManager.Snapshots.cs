/// <summary>Copies of the whole save.</summary>
public partial class SaveLoadDataManager
{
    /// <summary>Shares nothing with its source.</summary>
    public GameSaveData CloneGameDataSnapshot(GameSaveData source) => ReadCopy(_json.Write(source));

    /// <summary>Neither touches the live run nor writes the file.</summary>
    public void RestoreGameDataSnapshot(GameSaveData? snapshot, bool validate)
    {
        if (snapshot is null) return;
        GameSaveData before = CurrentGameData;
        EnsureAnalyticsCumulativePlayTimeInitialized(before);
        CurrentGameData = CloneGameDataSnapshot(snapshot);
        EnsureAnalyticsCumulativePlayTimeInitialized(CurrentGameData);
        PreserveAnalyticsCumulativePlayTime(before, CurrentGameData);
        // Not a checkpoint: the live run is still the one from before and must not get into the restored save.
        _keptRun = IsRunOfAnotherMode ? Copy(ActiveRun) : null;
        if (validate) ValidateAfterLoad(CurrentGameData);
    }

    /// <summary>Play time never goes back, whatever save takes the place of another.</summary>
    static void PreserveAnalyticsCumulativePlayTime(GameSaveData baseline, GameSaveData target)
    {
        if (!baseline.local.analyticsCumulativePlayTimeInitialized) return;
        target.local.analyticsCumulativePlayTimeMs = Math.Max(0, Math.Max(baseline.local.analyticsCumulativePlayTimeMs, target.local.analyticsCumulativePlayTimeMs));
        target.local.analyticsCumulativePlayTimeInitialized = true;
    }
}
