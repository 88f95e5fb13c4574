/// <summary>
/// What this device remembers of the run in the copies of its save that the server has. When the save of another device
/// comes, this tells whether the other one has gone on from here, and whether it had the goods that were bought here:
/// those aren't added a second time. The save keeps it as the text <see cref="SaveCopyMark.run"/>, which is the place
/// alone, or "place holders goods".
/// </summary>
/// <param name="Place">Where the run stood in the newest copy: <see cref="RunMerge.Describe"/>.</param>
/// <param name="Bought">
/// The goods that were bought for the next run: <see cref="RunMerge.DescribeBought"/>. Empty when no copy has them.
/// </param>
/// <param name="Holders">
/// The names of copies that have these goods: the copy of another device that brought them, and of each start of this
/// game the first one. All later copies have them, too.
/// </param>
readonly record struct CopiedRun(string Place, string Bought = "", params IReadOnlyList<string> Holders)
{
    public static CopiedRun Parse(string text)
    {
        string[] parts = text.Split(' ');
        return parts is [var place, var holders, var bought] ? new(place, bought, holders.Split(',')) : new(parts[0]);
    }

    public override string ToString() => Bought.Length > 0 ? $"{Place} {string.Join(',', Holders)} {Bought}" : Place;
}
