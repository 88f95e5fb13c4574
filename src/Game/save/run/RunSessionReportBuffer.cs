/// <summary>What happened in runs and was not reported yet. So far nothing is noted.</summary>
public static class RunSessionReportBuffer
{
    /// <summary>A run is under way that will be reported as a whole.</summary>
    public static bool HasAnyActive => false;

    /// <param name="dayKey">The day that it counts for.</param>
    public static void AddQuestProgress(string questId, int amount, string dayKey) { }

    public static void PersistNow() { }

    /// <summary>The server has the report, or will never take it.</summary>
    public static void AcknowledgePending(string uid, string runId, int reportSeq) { }

    /// <summary>Which karma card was taken.</summary>
    public static void RecordKarmaPick(string pickKey) { }
}
