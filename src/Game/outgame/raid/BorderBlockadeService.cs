using Engine;

/// <summary>The raid.</summary>
public static partial class BorderBlockadeService
{
    /// <summary>How often the run's stacks were emptied, for a raid that wants to know whether they were since it last looked.</summary>
    public static int RuntimeItemStacksCleared => Game.Find<StacksCleared>()?.Times ?? 0;

    /// <summary>Asks for the season before somebody wants to see it. There is none yet.</summary>
    public static void WarmupOverview() { }

    public static void NotifyRuntimeItemStacksCleared() => Game.Own<StacksCleared>().Times++;

    /// <summary>The server has counted a raid that was told later.</summary>
    public static void CompleteSubmittedRun(BorderBlockadeSubmitRunResponse response, int accountGeneration, string accountUid) { }

    sealed class StacksCleared
    {
        public int Times;
    }
}
