/// <summary>A blow may heal the hero.</summary>
sealed class HealingEffect(WornOptions worn) : WornEffect(worn)
{
    readonly float _chance = worn.Chance;

    /// <summary>How much it heals, as a part of his whole health.</summary>
    readonly float _part = worn.Sum(static option => option.auxiliaryValue) is > 0 and var part ? part : worn.Value;

    public override void Struck(IDamageable? target)
    {
        if (!Happens(_chance) || Hero.HealthSystem.GetAmountFromMaxHpPercent(_part) is not (> 0 and var amount))
            return;
        Hero.HealthSystem.Heal(amount);
        Flash();
    }
}
