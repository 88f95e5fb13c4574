using System.Globalization;

/// <summary>
/// What this device remembers of the newest copy of its save that the server has. When the save of another device
/// comes, this tells whether the other one has gone on from here, and whether it had the things that were bought here:
/// those aren't added a second time.
/// </summary>
/// <remarks><see cref="SaveCopyMark.run"/> keeps it as a text, which only this class reads and writes.</remarks>
/// <param name="Things">Null when no copy has the things that lie here.</param>
/// <param name="Holders">
/// The names of copies that have these things: the copy of another device that brought them, and of each start of this
/// game the first one. All later copies have them, too.
/// </param>
public sealed record NewestCopy(CopiedPlace Place, CopiedThings? Things = null, params IReadOnlyList<string> Holders)
{
    /// <summary>A text that <see cref="ToString"/> hasn't written gives a place that equals none.</summary>
    public static NewestCopy Of(LocalData local)
    {
        string[] parts = local.serverCopy.run.Split(' ');
        CopiedPlace place = ReadPlace(parts[0]);
        if (parts is not [_, var holders, var things] || things.Split('/', 2) is not [var runs, var names])
            return new(place);
        // An earlier version has counted all runs, also those of other modes and the one that wasn't over yet.
        int over = runs.StartsWith('n')
            ? ReadNumber(runs[1..])
            : ReadNumber(runs) - (local.runCount - local.normalRunCount) - (place is PlaceInRun ? 1 : 0);
        // It hasn't counted the stones on the board, so all that lie there were in its copy.
        if (!names.Contains('s'))
            names += $"/s{int.MaxValue}";
        return new(place, new(over, names), holders.Split(','));
    }

    public override string ToString()
    {
        string place = Place switch
        {
            PlaceInRun run => FormattableString.Invariant($"{run.Run}/{run.Floor}/{run.Seconds}/{run.TimesContinued}"),
            PlaceBetweenRuns camp => camp.Prepared,
            _ => throw new InvalidOperationException($"{Place.GetType()} has no text."),
        };
        // The letter tells this number from that of the earlier version.
        return Things is null ? place : $"{place} {string.Join(',', Holders)} n{Things.Runs}/{Things.Text}";
    }

    /// <summary>-1 for a text that holds none: a mark that can't be read fits nowhere, and the game goes on.</summary>
    public static int ReadNumber(string text) =>
        int.TryParse(text, CultureInfo.InvariantCulture, out int number) ? number : -1;

    static CopiedPlace ReadPlace(string text) =>
        text.Split('/') is [var run, var floor, var seconds, var continues]
            ? new PlaceInRun(run, ReadNumber(floor), ReadNumber(seconds), ReadNumber(continues))
            : new PlaceBetweenRuns(text);
}
