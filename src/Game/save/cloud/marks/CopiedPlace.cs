using static NewestCopy;

/// <summary>
/// Where the player stood when a copy of his save was made. Two places are equal if he hasn't played on between them.
/// </summary>
public abstract record CopiedPlace
{
    public static CopiedPlace Of(ActiveRunData run)
    {
        if (run.runInProgress)
            return new PlaceInRun(
                run.runId,
                run.progress.currentFloorInStage,
                run.runtimePlaySeconds,
                Continues.Used(run)
            );
        return new PlaceBetweenRuns(Fingerprint.Of(CampMerge.CopyPrepared(run)));
    }

    /// <summary>Reads what <c>ToString</c> has written. Any other text gives a place that equals none.</summary>
    public static CopiedPlace Read(string text) =>
        text.Split('/') is [var run, var floor, var seconds, var continues]
            ? new PlaceInRun(run, ReadNumber(floor), ReadNumber(seconds), ReadNumber(continues))
            : new PlaceBetweenRuns(text);
}

/// <param name="TimesContinued">How often the run had gone on after a break.</param>
public sealed record PlaceInRun(string Run, int Floor, int Seconds, int TimesContinued) : CopiedPlace
{
    public override string ToString() => $"{Run}/{Floor}/{Seconds}/{TimesContinued}";
}

/// <summary>The camp, or the result of a run after which he isn't home yet.</summary>
/// <param name="Prepared">The <see cref="Fingerprint"/> of what lay ready for the next run.</param>
public sealed record PlaceBetweenRuns(string Prepared) : CopiedPlace
{
    public override string ToString() => Prepared;
}
