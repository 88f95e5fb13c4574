using Audio.SFX;

/// <summary>A pile of old bones. Something may have been left among them.</summary>
public sealed class Skull : GridFeature
{
    const string SourceType = "skull";

    public LootTableID dropTableID;

    public override BreakType FeatureBreakType => BreakType.AttackBreakable;
    protected override string ConsumedSourceType => SourceType;

    /// <summary>Unlike a pot it also makes its sound and drops its item when the room is torn down.</summary>
    public override void BreakObstacle()
    {
        if (isBeingDestroyed)
            return;
        Sfx.PlayAt(SfxId.World_Skeleton_Break, Object.Position);
        ObjectPoolManager.Instance.Get<Effect>(
            (int)EnviormentEffectType.BreakSkull,
            Object.Position,
            category: EffectCategory.Environment
        );
        GetDropItem();
        base.BreakObstacle();
    }

    void GetDropItem()
    {
        LootTable table = DataManager.Instance.LootDB.GetLootTable(dropTableID);
        var loot = new HiddenLoot(this, OwnRoom, SourceType);
        if (table.GetDrop(loot.Roll(SourceType), isWorldDrop: true) is { } item)
            loot.Drop(item);
    }
}
