/// <summary>
/// Turns gold into an attack bonus in whole stacks, and recomputes it when the gold or the grade
/// changes.
/// </summary>
public sealed class NouveauRicheBuff : BlessBuff
{
    public required float attackPerStack;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveNouveauRicheEffect(player, instance, this);
}

/// <summary>The more gold the hero has, the harder he strikes.</summary>
public sealed class ActiveNouveauRicheEffect(Player player, BlessInstance instance, NouveauRicheBuff buff)
    : BlessingEffect(player, instance)
{
    float _goldPerPercentStack;

    protected override void Begin() => OnGoldChanged(Apply);

    protected override void RecalculateStats()
    {
        _goldPerPercentStack = ValueOf(BlessTag.Power);
        Apply();
    }

    void Apply()
    {
        // Only full stacks count: 250 gold at 100 for each stack makes 2. The stat is set to the
        // new total, so spending gold lowers it.
        SetStat(
            StatType.Attack,
            ModifierType.Percent,
            MathF.Floor(ItemManager.Instance.Gold / _goldPerPercentStack) * buff.attackPerStack
        );
        FlashIcon();
    }
}
