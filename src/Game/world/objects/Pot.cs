using Audio.SFX;

/// <summary>
/// A pot or a box. When it is broken, its contents lie there, and they are always the same in one run.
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
        if (!isBeingDestroyed && !IsTornDown)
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

    /// <summary>Pots in the camp are empty. Otherwise players could fetch gold there again and again.</summary>
    void GetDropItem()
    {
        if (
            GameManager.Instance.CurrentState == GameManager.GameState.Camp
            || SaveLoadDataManager.Instance.CurrentStage == StageType.Camp
        )
            return;
        var loot = new HiddenLoot(this, OwnRoom, SourceType);
        // A newcomer who finds nothing in his first pots would think that they are always empty.
        loot.Drop(loot.Find(dropTableID, isNeverEmpty: TutorialManager.IsTutorialStage));
    }
}
