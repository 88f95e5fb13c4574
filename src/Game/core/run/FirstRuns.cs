/// <summary>
/// The first runs of an account, in which a player learns one thing after the other. Older saves haven't counted their
/// runs, so <see cref="NewThings.IsNewcomer"/> is asked too.
/// </summary>
public static class FirstRuns
{
    const int Count = 3;

    /// <summary>False also outside of runs.</summary>
    public static bool AreNow =>
        SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.Normal
        && SaveLoadDataManager.Instance.ActiveRun.runInProgress
        && SaveLoadDataManager.Instance.Local.normalRunCount is >= 1 and <= Count
        && NewThings.IsNewcomer;

    /// <summary>The player is in the camp before one of his first runs.</summary>
    public static bool AreNext =>
        SaveLoadDataManager.Instance.CurrentStage == StageType.Camp
        && SaveLoadDataManager.Instance.Local.normalRunCount < Count
        && NewThings.IsNewcomer;
}
