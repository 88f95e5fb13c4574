/// <summary>
/// A device as its save tells of it. All is read at once, since a merge then changes that save.
/// </summary>
public sealed class SavedDevice(GameSaveData save)
{
    public SaveCopyMark Mark { get; } = save.local.serverCopy.Copy();

    /// <summary>The copies that went into this save, except its own newest one.</summary>
    public IEnumerable<string> Sources => Mark.earlier.Append(Mark.from).Where(static name => name.Length > 0);

    public NewestCopy Newest { get; } = NewestCopy.Of(save.local);
    public CopiedThings Things { get; } = CopiedThings.Of(save);

    /// <summary>How many normal runs it has counted.</summary>
    public int Runs { get; } = save.local.normalRunCount;

    /// <summary>Where the player stands.</summary>
    public CopiedPlace Place { get; } = CopiedPlace.Of(save.activeRun);
    public bool IsNormal { get; } = save.activeRun.progress.gameMode == GameModeType.Normal;

    /// <summary>What lay ready in the newest copy, if the other device has had one in which that was.</summary>
    public IEnumerable<CopiedThings> FindKnownTo(SavedDevice other) =>
        Newest.Things is { } things && Newest.Holders.Any(other.Mark.HasHadThingsOf) ? [things] : [];
}
