using Audio.SFX;

/// <summary>A pile of old bones. Something may have been left among them.</summary>
public sealed class Skull : GridFeature
{
    const string SourceType = "skull";

    public LootTableID dropTableID;

    public override BreakType FeatureBreakType => BreakType.AttackBreakable;
    protected override string ConsumedSourceType => SourceType;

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
        var loot = new HiddenLoot(this, OwnRoom, SourceType);
        if (
            DataManager.Instance.LootDB.GetLootTable(dropTableID).GetDrop(loot.Roll(SourceType), isWorldDrop: true) is
            { } item
        )
            loot.Drop(item);
        base.BreakObstacle();
    }
}
