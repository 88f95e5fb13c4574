using Engine;

/// <summary>
/// The file with the reports of runs, written beside the game. Each write holds all of them, so one that the disk
/// refuses is made good by the next.
/// </summary>
sealed class RunReportFile : IDisposable
{
    readonly SafeFile _file = new(Game.Of<IFiles>(), "run_session_report_buffer.json");
    readonly DiskWriter _writer = new();

    public RunReportFile() =>
        State = _file.Read(Game.Own<WireJson>().Read<RunSessionReportBuffer.PersistedState>) is { } read
            ? Repair(read)
            : new();

    public RunSessionReportBuffer.PersistedState State { get; }

    public void Write() => Write(Game.Own<WireJson>().Write(State)).Watch("writing the report of a run");

    /// <summary>The program may end with the game.</summary>
    public void Dispose() => _writer.Finish();

    async Task Write(string text)
    {
        try
        {
            await _writer.Write(_file, text);
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Log.Warning(
                $"[RunReportBuffer] Not written, until the next time: {problem.GetType().Name}: {problem.Message}"
            );
        }
    }

    /// <summary>Drops reports without a player, run or number, which the server could never answer.</summary>
    static RunSessionReportBuffer.PersistedState Repair(RunSessionReportBuffer.PersistedState read)
    {
        if (!read.active.HasValidIdentity)
            read.active = new();
        read.pendingReports.RemoveAll(static report => !report.HasValidIdentity || report.reportSeq < 1);
        int numbered = Math.Min(read.seqRunIds.Count, read.seqValues.Count);
        read.seqRunIds.RemoveRange(numbered, read.seqRunIds.Count - numbered);
        read.seqValues.RemoveRange(numbered, read.seqValues.Count - numbered);
        return read;
    }
}
