/// <summary>
/// The first runs of an account. Whoever plays them learns one thing after the other. Older saves haven't counted
/// theirs: those who have come home often enough are no newcomers.
/// </summary>
public static class FirstRuns
{
    const int Count = 3;

    /// <summary>False also outside of runs.</summary>
    public static bool AreNow =>
        SaveLoadDataManager.InstanceOrNone
            is {
                CurrentGameMode: GameModeType.Normal,
                ActiveRun.runInProgress: true,
                Local.normalRunCount: >= 1 and <= Count
            }
        && NewThings.IsNewcomer;

    /// <summary>In the camp before one of them.</summary>
    public static bool AreNext =>
        SaveLoadDataManager.InstanceOrNone is { CurrentStage: StageType.Camp, Local.normalRunCount: < Count }
        && NewThings.IsNewcomer;
}
