/// <summary>Lines give nothing any more, and the hero strikes harder.</summary>
public sealed class KarmaPositiveAttackWithoutBingoEffect : KarmaPositiveEffect
{
    public required float flatAttackPercent;

    public override void Apply(Player player)
    {
        KarmaRuntimeModifiers.BingoEffectsDisabled = true;
        player.AttributeSystem.AddModifier(
            StatType.Attack,
            new(flatAttackPercent, ModifierType.Percent, this, StatModifierLayer.Etc)
        );
        player.AttributeSystem.SetDirty();
        BingoManager.Instance.RefreshBingoGradesAndNotify();
    }

    public override void CleanUp(Player player)
    {
        KarmaRuntimeModifiers.BingoEffectsDisabled = false;
        base.CleanUp(player);
        BingoManager.Instance.RefreshBingoGradesAndNotify();
    }

    public override object[] GetDescriptionArguments() => [Percent(flatAttackPercent)];
}
