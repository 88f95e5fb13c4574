public sealed class NouveauRicheBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveNouveauRicheEffect(player, instance);
}

/// <summary>A full purse makes strong.</summary>
public sealed class ActiveNouveauRicheEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const float AttackPercentPerGoldStack = 0.01f,
        UsualGold = 5;

    float _goldPerPercentStack;

    protected override void Begin() => OnGoldChanged(Apply);

    protected override void RecalculateStats()
    {
        _goldPerPercentStack = ValueOf(BlessTag.Power) ?? UsualGold;
        Apply();
    }

    void Apply()
    {
        SetStat(
            StatType.Attack,
            ModifierType.Percent,
            _goldPerPercentStack > 0
                ? MathF.Floor(ItemManager.Instance.Gold / _goldPerPercentStack) * AttackPercentPerGoldStack
                : 0
        );
        FlashIcon();
    }
}
