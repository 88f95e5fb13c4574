/// <summary>The parts of <see cref="SaveCopyMark.run"/>, which stand there with blanks between them.</summary>
/// <param name="Place">Where the run stood in the newest copy of this device: <see cref="RunMerge.Describe"/>.</param>
/// <param name="Bought">
/// The goods that were bought for the next run: <see cref="RunMerge.DescribeBought"/>. Empty when no copy has them.
/// </param>
/// <param name="Holders">
/// The names of the copies that have these goods: the first copy of each start, and one of another device.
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
