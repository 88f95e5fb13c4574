using System.Globalization;

/// <summary>
/// What this device remembers of the newest copy of its save that the server has. When the save of another device
/// comes, this tells whether the other one has gone on from here, and whether it had the things that were bought here:
/// those aren't added a second time.
/// </summary>
/// <remarks>
/// <see cref="SaveCopyMark.run"/> keeps it as a text of three parts, with spaces between them: place, holders, things.
/// Two devices may have different versions of the game, and each must understand the other one's copies. So an old
/// part never changes its form, and <see cref="OldMarks"/> reads those of earlier versions.
/// </remarks>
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
        var place = CopiedPlace.Read(parts[0]);
        return
            parts is [_, var holders, var text]
            && (CopiedThings.Read(text) ?? OldMarks.Read(text, local, place)) is { } things
            ? new(place, things, holders.Split(','))
            : new(place);
    }

    public override string ToString() => Things is null ? $"{Place}" : $"{Place} {string.Join(',', Holders)} {Things}";

    /// <summary>-1 for a text that holds none: a mark that can't be read fits nowhere, and the game goes on.</summary>
    public static int ReadNumber(string text) =>
        int.TryParse(text, CultureInfo.InvariantCulture, out int number) ? number : -1;
}
