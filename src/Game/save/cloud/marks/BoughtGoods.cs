/// <summary>
/// What was bought for the next run. The rest of the camp isn't in it, since that changes while the camp is built.
/// </summary>
/// <param name="Runs">
/// How many normal runs were over. Each of them has used up all goods, and for the next one he may buy the same.
/// </param>
/// <param name="Goods">The <see cref="Fingerprint"/> of what Hazel has sold him, without the stones.</param>
/// <param name="Stones">
/// How many stones of resonance he has, also on the board of the camp. Null in what an earlier version has written. It
/// has counted those that he had yet to lay among the goods, and the others not at all.
/// </param>
/// <param name="Blessings">Those that were paid for and wait to be laid. Each can be bought only once.</param>
public sealed record BoughtGoods(int Runs, string Goods, int? Stones, IReadOnlyList<int> Blessings)
{
    /// <summary>How an earlier version would have written <see cref="Goods"/>.</summary>
    string GoodsWithStones { get; init; } = "";

    /// <summary>Whether nothing of Hazel's goods is left, or nothing was bought.</summary>
    public bool IsUsedUp => Goods == Fingerprint.Of(new RunInventory());

    public static BoughtGoods Of(GameSaveData save)
    {
        ActiveRunData run = save.activeRun;
        // Until a run is over, the save still says which goods it has had.
        bool areInUse = ReadyGoods.AreInUse(run);
        RunInventory bought = areInUse ? run.inventory : ReadyGoods.Of(run);
        var goods = new RunInventory();
        CampMerge.KeepBought(bought, goods);
        string withStones = Fingerprint.Of(goods);
        goods.karmaShopPendingResonanceStones = 0;
        return new(
            save.local.normalRunCount - (areInUse ? 1 : 0),
            Fingerprint.Of(goods),
            ReadyGoods.StonesAmong(bought, run),
            [.. run.progress.paidCampPriorityBlessItemIds]
        )
        {
            GoodsWithStones = withStones,
        };
    }

    /// <summary>Null for a text that <see cref="ToString"/> hasn't written.</summary>
    /// <param name="otherRuns">
    /// How many runs an earlier version has counted that were of other modes, or not over yet.
    /// </param>
    public static BoughtGoods? Parse(string text, int otherRuns) =>
        text.Split('/') is [var runs, var goods, .. var others]
            ? new(
                runs.StartsWith('n') ? NewestCopy.ReadNumber(runs[1..]) : NewestCopy.ReadNumber(runs) - otherRuns,
                goods,
                others is [['s', .. var stones], ..] ? NewestCopy.ReadNumber(stones) : null,
                [.. others.Where(static other => !other.StartsWith('s')).Select(NewestCopy.ReadNumber)]
            )
            : null;

    /// <summary>The letter tells this number from that of earlier versions, which have counted all runs.</summary>
    public override string ToString() => string.Join('/', [$"n{Runs}", Goods, $"s{Stones}", .. Blessings]);

    /// <summary>Whether he has bought nothing else since then. Whatever was laid is no purchase.</summary>
    public bool AreAllIn(BoughtGoods known) =>
        AreGoodsIn(known) && AreStonesIn(known) && !Blessings.Except(known.Blessings).Any();

    public bool AreGoodsIn(BoughtGoods known) =>
        Runs == known.Runs && known.Goods == (known.Stones is null ? GoodsWithStones : Goods);

    public bool AreStonesIn(BoughtGoods known) => Runs == known.Runs && !(Stones > known.Stones);
}
