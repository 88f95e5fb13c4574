/// <summary>
/// Names the effects of consumables, with explicit numbers that survive reordering.
/// </summary>
public enum ConsumableEffectType
{
    Heal = 0,
    RestoreShield = 1,
    IncreaseMaxHealth = 2,
}
