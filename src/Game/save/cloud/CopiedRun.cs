/// <summary>What <see cref="SaveCopyMark.run"/> says, with a blank between its parts.</summary>
/// <param name="Place">Where the run stood in the newest copy of this device: <see cref="RunMerge.Describe"/>.</param>
/// <param name="Bought">
/// What was bought for the next run: <see cref="RunMerge.DescribeBought"/>. Empty when no copy has it.
/// </param>
/// <param name="Holders">
/// The copies that have it, by their names: the first ones of each start, and of another device.
/// </param>
readonly record struct CopiedRun(string Place, string Bought = "", params IReadOnlyList<string> Holders)
{
    public static CopiedRun Parse(string text) =>
        text.Split(' ') is [var place, var holders, var bought]
            ? new(place, bought, holders.Split(','))
            : new(text.Split(' ')[0]);

    public override string ToString() => Bought.Length > 0 ? $"{Place} {string.Join(',', Holders)} {Bought}" : Place;
}
