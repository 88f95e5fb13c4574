/// <summary>
/// A blessing that was unlocked with karma. It waits in the camp until he has laid it, and the altar offers it early.
/// Each can be bought only once, so it doesn't matter how many runs he has had since.
/// </summary>
public sealed class PaidBlessing(int itemId) : ReadyThing
{
    public static IEnumerable<PaidBlessing> Among(params ActiveRunData[] runs) =>
        runs.SelectMany(static run => run.progress.paidCampPriorityBlessItemIds)
            .Distinct()
            .Select(static itemId => new PaidBlessing(itemId));

    public override bool LiesReadyIn(ActiveRunData run) => run.progress.paidCampPriorityBlessItemIds.Contains(itemId);

    public override bool WasIn(CopiedThings copy, GameSaveData save) => copy.Blessings.Contains(itemId);

    public override void TakeFromElsewhere(ActiveRunData from, ActiveRunData to)
    {
        int[] ready = LiesReadyIn(from) ? [itemId] : [];
        ProgressSave progress = to.progress;
        progress.paidCampPriorityBlessItemIds = Replace(progress.paidCampPriorityBlessItemIds);
        // The altar offers it before all that weren't paid for.
        progress.pendingCampPriorityBlessItemIds = Replace(progress.pendingCampPriorityBlessItemIds);

        List<int> Replace(List<int> waiting) => [.. waiting.Except([itemId]).Union(ready)];
    }

    public override void CopyWithinGame(ActiveRunData from, ActiveRunData to) => TakeFromElsewhere(from, to);
}
