/// <summary>
/// What was bought for the next run. The rest of the camp isn't in it, since that changes while the camp is built.
/// </summary>
/// <param name="Runs">How many runs the player had begun. For each of them he may buy the same.</param>
/// <param name="Goods">The <see cref="Fingerprint"/> of what Hazel has sold him.</param>
/// <param name="Blessings">Those that were paid for and wait to be laid.</param>
sealed record BoughtGoods(int Runs, string Goods, IReadOnlyList<int> Blessings)
{
    /// <summary>Whether nothing of Hazel's goods is left, or nothing was bought.</summary>
    public bool IsUsedUp => Goods == Fingerprint.Of(new RunInventory());

    public static BoughtGoods Of(GameSaveData save) => Of(save.activeRun, save.local.runCount);

    public static BoughtGoods Of(ActiveRunData run, int runs)
    {
        var goods = new RunInventory();
        RunMerge.KeepBought(run.inventory, goods);
        return new(runs, Fingerprint.Of(goods), [.. run.progress.paidCampPriorityBlessItemIds]);
    }

    /// <summary>Null for a text that <see cref="ToString"/> hasn't written.</summary>
    public static BoughtGoods? Parse(string text) =>
        text.Split('/') is [var runs, var goods, .. var blessings]
            ? new(CopiedRun.ReadNumber(runs), goods, [.. blessings.Select(CopiedRun.ReadNumber)])
            : null;

    public override string ToString() => string.Join('/', [$"{Runs}", Goods, .. Blessings]);

    /// <summary>Whether he has bought nothing else since then. A blessing that was laid is no purchase.</summary>
    public bool AreAllIn(BoughtGoods known) =>
        Runs == known.Runs && Goods == known.Goods && !Blessings.Except(known.Blessings).Any();
}
