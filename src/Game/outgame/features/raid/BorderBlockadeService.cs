using Engine;

/// <summary>The raid.</summary>
public static partial class BorderBlockadeService
{
    /// <summary>How often the run's stacks were emptied, for a raid that wants to know whether they were since it last looked.</summary>
    public static int RuntimeItemStacksCleared => Game.Find<StacksCleared>()?.Times ?? 0;

    public static void NotifyRuntimeItemStacksCleared() => Game.Own<StacksCleared>().Times++;

    sealed class StacksCleared
    {
        public int Times;
    }
}
