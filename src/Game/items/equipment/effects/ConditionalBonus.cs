/// <summary>A bonus that the hero has only while something is true of his health.</summary>
/// <param name="holds">Gets his health, and the part of it that the piece names.</param>
sealed class ConditionalBonus(WornOptions worn, Func<HealthSystem, float, bool> holds) : WornEffect(worn)
{
    const float UsualPart = 0.5f;

    readonly float _part = worn.Auxiliary(UsualPart);

    public StatType Stat { get; } = worn.All[^1].statType;
    public ModifierType Modifier { get; } = worn.All[^1].modifierType;
    public float Value { get; } = worn.Value;

    /// <summary>Whether the hero has the bonus now.</summary>
    public bool IsOn { get; set; }

    public bool Holds => holds(Hero.HealthSystem, _part);
}
