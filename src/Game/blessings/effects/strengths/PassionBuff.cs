/// <summary>
/// Grants an attack bonus at zero gold and sets it to 0 otherwise, checked on each gold change and
/// recalculation.
/// </summary>
public sealed class PassionBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActivePassionEffect(player, instance);
}

/// <summary>The hero strikes harder while he has no gold at all.</summary>
public sealed class ActivePassionEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    float _attackBonusFraction;

    protected override void Begin() => OnGoldChanged(Apply);

    protected override void RecalculateStats()
    {
        _attackBonusFraction = ValueOf(BlessTag.Power);
        Apply();
    }

    /// <summary>
    /// All or nothing: a single piece of gold takes the whole bonus away.
    /// </summary>
    void Apply() =>
        SetStat(StatType.Attack, ModifierType.Percent, ItemManager.Instance.Gold > 0 ? 0 : _attackBonusFraction);
}
