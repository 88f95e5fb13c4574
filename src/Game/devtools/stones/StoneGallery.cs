using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Tries out stones on a hero who strikes. B opens the table. F finds one of each rarity but mythic, V a whole bag, C
/// breaks mythic ones up into shards, and R pays for rolls until the best stone in the bag lacks only one more to rise.
/// After T the server refuses everything. It gives stones only to developers.
/// </summary>
public sealed class StoneGallery : SparringRoom
{
    const int Many = 290,
        Heap = 20;

    public required Text stats;

    static StoneManager Stones => StoneManager.Instance;
    static ServerLine Line => Game.Of<ServerConnection>().Line;

    protected override void Started()
    {
        base.Started();
        On("open the table", Key.B, static () => PopupCanvasManager.Instance.OpenStoneUI());
        On("one of each", Key.F, () => Find((int)ItemRarity.Mythic));
        On("a whole bag", Key.V, () => Find(Many));
        On("shards", Key.C, () => Run(Co_MakeShards()));
        On("enough rolls", Key.R, () => Run(Co_Roll()));
        On("the server refuses, or no more", Key.T, static () => Line.IsRefusing = !Line.IsRefusing);
        Run(Co_Fill());
    }

    protected override void LateUpdate()
    {
        AttributeSystem now = Hero.AttributeSystem;
        stats.Value = Game.Of<Texts>()
            .Format(
                "stone-gallery.stats",
                now.GetStableCombatPower(),
                now.GetCalculateStat(StatType.Attack),
                now.GetCalculateStat(StatType.Hp),
                ItemManager.Instance.GetItemCount(ItemIDType.StoneShard)
            );
    }

    static IEnumerator Co_Fill()
    {
        yield return TryoutAccount.Co_Prepare();
        Stones.Initialize();
        yield return Stones.SyncFromServerAsync(markNewInventoryPin: false);
    }

    /// <summary>
    /// Finds stones of each rarity in turn, from legendary down to the plainest. Only for developers: for everybody
    /// else the server would refuse them, and they would stay in the queue.
    /// </summary>
    void Find(int count)
    {
        if (!Game.Application.IsDeveloper)
            return;
        for (int i = 0; i < count; i++)
            Stones.GrantByItemId(
                StonePromoteProgress.GetItemIdForRarity(ItemRarity.Legend - i % (int)ItemRarity.Mythic),
                rollSubOptions: true
            );
    }

    IEnumerator Co_MakeShards()
    {
        if (!Game.Application.IsDeveloper)
            yield break;
        for (int i = 0; i < Heap; i++)
            Stones.GrantByItemId(StoneManager.StoneItemIdMythic, rollSubOptions: false);
        // A bag that is nearly full takes only some of them.
        yield return DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid);
        yield return Stones.DisassembleBatchAsync([(int)ItemRarity.Mythic]);
    }

    static IEnumerator Co_Roll()
    {
        if (
            Stones
                .Inventory.Where(static stone => StonePromoteProgress.GetRerollThreshold(stone.CurrentRarity) > 0)
                .MaxBy(static stone => stone.CurrentRarity)
            is not { } best
        )
            yield break;
        for (
            int rolls = best.RerollCount;
            rolls < StonePromoteProgress.GetRerollThreshold(best.CurrentRarity) - 1;
            rolls++
        )
            yield return Stones.RerollChargeAsync(best.InstanceID, 0, null);
    }
}
