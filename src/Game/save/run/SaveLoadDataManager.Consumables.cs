/// <summary>What the hero took in this run and must keep when he is spawned again.</summary>
public partial class SaveLoadDataManager
{
    /// <summary>Owns the change of the hero's highest health, so that it can be taken away as a whole.</summary>
    public static object ConsumableMaxHpBonusSource { get; } = new();

    /// <param name="percent">A fraction.</param>
    public void AddConsumableMaxHpBonusPercent(float percent)
    {
        if (percent > 0) Runtime.consumableMaxHpBonusPercent = Math.Max(0, Runtime.consumableMaxHpBonusPercent + percent);
    }

    public void ReapplyConsumableMaxHpBonus(Player? player)
    {
        if (player?.AttributeSystem is not { } stats) return;
        stats.RemoveAllModifiersFromSource(ConsumableMaxHpBonusSource);
        if (Runtime.consumableMaxHpBonusPercent > 0)
            stats.AddModifier(StatType.Hp, new(Runtime.consumableMaxHpBonusPercent, ModifierType.Percent, ConsumableMaxHpBonusSource, StatModifierLayer.Run));
        stats.ForceRecalculate();
    }

    public void ClearAcquiredKarmaCards()
    {
        if (KarmaManager.TryGetInstance(out KarmaManager? karma)) karma.CleanUpAppliedEffects();
        Runtime.acquiredKarmaCards.Clear();
        (Runtime.karmaBlessingDestroyedAttackStacks, Runtime.consumableMaxHpBonusPercent) = (0, 0);
        Player1.acquiredKarmaCards.Clear();
    }
}
