/// <summary>
/// Raises the maximum health of this run's heroes by the food that they have eaten. A hero who is spawned again keeps
/// the bonus.
/// </summary>
public sealed class ConsumableHealth(SaveLoadDataManager save)
{
    /// <param name="percent">As a fraction: 0.1 for a tenth more.</param>
    public void Add(float percent)
    {
        if (percent > 0)
            save.Runtime.consumableMaxHpBonusPercent = Math.Max(0, save.Runtime.consumableMaxHpBonusPercent + percent);
    }

    public void ApplyTo(Player player)
    {
        AttributeSystem stats = player.AttributeSystem;
        stats.RemoveAllModifiersFromSource(this);
        float percent = save.Runtime.consumableMaxHpBonusPercent;
        if (percent > 0)
            stats.AddModifier(StatType.Hp, new(percent, ModifierType.Percent, this, StatModifierLayer.Run));
        stats.ForceRecalculate();
    }
}
