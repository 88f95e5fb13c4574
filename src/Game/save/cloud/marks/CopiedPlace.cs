using System.Globalization;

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
        return new PlaceInCamp(Fingerprint.Of(CampMerge.CopyPrepared(run)));
    }

    /// <summary>A text that <see cref="object.ToString"/> hasn't written gives a place that equals none.</summary>
    public static CopiedPlace Parse(string text) =>
        text.Split('/') is [var run, var floor, var seconds, var continues]
            ? new PlaceInRun(
                run,
                NewestCopy.ReadNumber(floor),
                NewestCopy.ReadNumber(seconds),
                NewestCopy.ReadNumber(continues)
            )
            : new PlaceInCamp(text);
}

/// <param name="TimesContinued">How often the run had gone on after a break.</param>
sealed record PlaceInRun(string Run, int Floor, int Seconds, int TimesContinued) : CopiedPlace
{
    public override string ToString() =>
        string.Create(CultureInfo.InvariantCulture, $"{Run}/{Floor}/{Seconds}/{TimesContinued}");
}

/// <param name="Prepared">The <see cref="Fingerprint"/> of what lay ready for the next run.</param>
sealed record PlaceInCamp(string Prepared) : CopiedPlace
{
    public override string ToString() => Prepared;
}
