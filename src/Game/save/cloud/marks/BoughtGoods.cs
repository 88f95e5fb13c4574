/// <summary>
/// What was bought for the next run. The rest of the camp isn't in it, since that changes while the camp is built.
/// </summary>
/// <param name="Runs">
/// How many normal runs were over. Each of them has used up all goods, and for the next one he may buy the same.
/// </param>
/// <param name="Goods">The <see cref="Fingerprint"/> of what Hazel has sold him.</param>
/// <param name="Blessings">Those that were paid for and wait to be laid.</param>
sealed record BoughtGoods(int Runs, string Goods, IReadOnlyList<int> Blessings)
{
    /// <summary>Whether nothing of Hazel's goods is left, or nothing was bought.</summary>
    public bool IsUsedUp => Goods == Fingerprint.Of(new RunInventory());

    public static bool AreNone(RunInventory goods) => Fingerprint.Of(goods) == Fingerprint.Of(new RunInventory());

    public static BoughtGoods Of(GameSaveData save)
    {
        ActiveRunData run = save.activeRun;
        // Until a run is over, the save still says which goods it has had.
        bool areInUse = ReadyGoods.AreInUse(run);
        var goods = new RunInventory();
        CampMerge.KeepBought(areInUse ? run.inventory : ReadyGoods.Of(run), goods);
        return new(
            save.local.normalRunCount - (areInUse ? 1 : 0),
            Fingerprint.Of(goods),
            [.. run.progress.paidCampPriorityBlessItemIds]
        );
    }

    /// <summary>Null for a text that <see cref="ToString"/> hasn't written.</summary>
    /// <param name="otherRuns">
    /// How many runs an earlier version has counted that were of other modes, or not over yet.
    /// </param>
    public static BoughtGoods? Parse(string text, int otherRuns) =>
        text.Split('/') is [var runs, var goods, .. var blessings]
            ? new(
                runs.StartsWith('n') ? NewestCopy.ReadNumber(runs[1..]) : NewestCopy.ReadNumber(runs) - otherRuns,
                goods,
                [.. blessings.Select(NewestCopy.ReadNumber)]
            )
            : null;

    /// <summary>The letter tells this number from that of earlier versions, which have counted all runs.</summary>
    public override string ToString() => string.Join('/', [$"n{Runs}", Goods, .. Blessings]);

    /// <summary>Whether he has bought nothing else since then. A blessing that was laid is no purchase.</summary>
    public bool AreAllIn(BoughtGoods known) =>
        Runs == known.Runs && Goods == known.Goods && !Blessings.Except(known.Blessings).Any();
}
