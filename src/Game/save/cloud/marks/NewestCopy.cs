using System.Globalization;

/// <summary>
/// What this device remembers of the newest copy of its save that the server has. When the save of another device
/// comes, this tells whether the other one has gone on from here, and whether it had the goods that were bought here:
/// those aren't added a second time. <see cref="SaveCopyMark.run"/> keeps it as a text.
/// </summary>
/// <param name="Bought">Null when no copy has the goods that lie here.</param>
/// <param name="Holders">
/// The names of copies that have these goods: the copy of another device that brought them, and of each start of this
/// game the first one. All later copies have them, too.
/// </param>
public sealed record NewestCopy(CopiedPlace Place, BoughtGoods? Bought = null, params IReadOnlyList<string> Holders)
{
    public static NewestCopy Of(LocalData local)
    {
        string[] parts = local.serverCopy.run.Split(' ');
        var place = CopiedPlace.Parse(parts[0]);
        int otherRuns = local.runCount - local.normalRunCount + (place is PlaceInRun ? 1 : 0);
        return parts is [_, var holders, var bought] && BoughtGoods.Parse(bought, otherRuns) is { } goods
            ? new(place, goods, holders.Split(','))
            : new(place);
    }

    public override string ToString() => Bought is null ? $"{Place}" : $"{Place} {string.Join(',', Holders)} {Bought}";

    /// <summary>-1 for a text that holds none: a mark that can't be read fits nowhere, and the game goes on.</summary>
    public static int ReadNumber(string text) =>
        int.TryParse(text, CultureInfo.InvariantCulture, out int number) ? number : -1;
}
