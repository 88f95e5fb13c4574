/// <summary>What happened in runs and was not reported yet. So far nothing is noted.</summary>
public static class RunSessionReportBuffer
{
    /// <summary>The server has the report, or will never take it.</summary>
    public static void AcknowledgePending(string uid, string runId, int reportSeq) { }

    /// <summary>Which karma card was taken.</summary>
    public static void RecordKarmaPick(string pickKey) { }
}
