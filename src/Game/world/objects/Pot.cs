using Audio.SFX;

/// <summary>
/// Pots and boxes. What was in one lies there when it is broken, and it is the same each time that this run comes here.
/// </summary>
public class Pot : GridFeature
{
    const string SourceType = "pot";

    public LootTableID dropTableID;
    public SfxId breakSound = SfxId.World_Pot_Break;

    public override BreakType FeatureBreakType => BreakType.AttackBreakable;
    protected override string ConsumedSourceType => SourceType;

    public override void BreakObstacle()
    {
        if (!isBeingDestroyed && !StageManager.IsSideRoomTeardownInProgress && !IsTearDownBreakInProgress)
        {
            Sfx.PlayAt(breakSound, Object.Position);
            ObjectPoolManager.Instance.Get<Effect>(
                (int)EnviormentEffectType.BreakPot,
                Object.Position,
                category: EffectCategory.Environment
            );
            GetDropItem();
        }
        base.BreakObstacle();
    }

    /// <summary>Nothing in the camp, or its pots would be a mine of gold.</summary>
    void GetDropItem()
    {
        if (
            GameManager.Instance.CurrentState == GameManager.GameState.Camp
            || SaveLoadDataManager.Instance.CurrentStage == StageType.Camp
        )
            return;
        LootTable table = DataManager.Instance.LootDB.GetLootTable(dropTableID);
        var loot = new HiddenLoot(this, OwnRoom, SourceType);
        IChance chance = loot.Roll(SourceType);
        List<Item> found = table.RollAndGetDrops(chance, isWorldDrop: true);
        // Or somebody new would think that none ever holds anything.
        if (
            found.Count == 0
            && TutorialManager.IsTutorialStage
            && chance
                .PickByWeight(
                    table.dropList.FindAll(entry => !LootTable.ShouldSuppressTutorialPickaxeDrop(entry.item)),
                    entry => entry.weight
                )
                ?.item
                is { } sure
        )
            found.Add(sure);
        loot.Drop(found);
    }
}
