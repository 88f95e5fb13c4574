using Engine;

public sealed class BoundaryFragmentBuff : GatheringBuff
{
    /// <summary>How many shards make a whole ring, which stops a blow completely.</summary>
    public required int shards;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBoundaryFragmentEffect(player, instance, this);
}

/// <summary>
/// Shards gather around the hero while he holds his skill back. Each takes its part of the damage of the next blow,
/// which breaks all of them.
/// </summary>
public sealed class ActiveBoundaryFragmentEffect(Player player, BlessInstance instance, BoundaryFragmentBuff buff)
    : HeldSkillEffect<BoundaryFragmentBuff>(player, instance, buff)
{
    Ref<SceneObject> _shards;

    protected override void Begin()
    {
        MostStacks = Buff.shards;
        Listen(
            () => Hero.HealthSystem.OnIncomingDamagePreShield += Break,
            () => Hero.HealthSystem.OnIncomingDamagePreShield -= Break
        );
        AtEnd(() =>
        {
            Instance.customStateValue = 0;
            HideShards();
        });
    }

    protected override void RecalculateStats()
    {
        SecondsToStack = ValueOf(BlessTag.Time);
        Apply();
    }

    protected override void BeginHold()
    {
        _shards = ShowOnHero(BlessEffectType.BarrierPiece);
        Count();
    }

    protected override void EndHold()
    {
        base.EndHold();
        HideShards();
    }

    protected override void Apply()
    {
        Instance.customStateValue = Stacks.Count;
        // Only a whole ring may reduce damage by more than the usual limit.
        Hero.AttributeSystem.SetDamageReductionCapBypass(this, Stacks.Count == MostStacks);
        SetStat(StatType.DamageReductionRate, ModifierType.Const, (float)Stacks.Count / MostStacks);
        Count();
    }

    /// <summary>Called after the shards have reduced the damage.</summary>
    void Break(DamageInfo blow)
    {
        if (Stacks.Count < 1 || !Hero.IsHoldingActiveSkill)
            return;
        FlashIcon();
        if (Stacks.Lose())
            Fall();
    }

    void Count() => _shards.Now?.Need<BoundaryPieceEffectView>().SetStackCount(Stacks.Count);

    void HideShards() => Pool.Return(_shards.Now);
}
