/// <summary>
/// Heals the active hero, or makes him strong or invincible. The changes of each stat have an owner of their own, so
/// that they can be taken back alone. Without a hero nothing happens.
/// </summary>
public static class HeroCheats
{
    static readonly object _attack = new(),
        _critical = new(),
        _defence = new();

    public static Player? Hero => GameManager.Instance.ActivePlayer;

    static HealthSystem? Health => Hero?.HealthSystem;
    static AttributeSystem? Stats => Hero?.AttributeSystem;

    public static void RestoreFullHpToActivePlayer() => Health?.RestoreFullHealth();

    public static void GrantShieldBonusHalfMaxHpToActivePlayer()
    {
        if (Health is { } health)
            health.AddShield(ShieldBonusOf(health.MaxHp));
    }

    /// <summary>Half of that health, rounded up.</summary>
    public static int ShieldBonusOf(float maxHp) => (int)MathF.Ceiling(maxHp / 2);

    /// <summary>Holds for this hero and for all who come after him.</summary>
    public static void ApplyGodMode(bool enable)
    {
        CheatSettings.CheatGodMode = enable;
        if (Hero is { } hero)
            ApplyTo(hero);
    }

    /// <summary>Called when a hero's life begins, and when the switch was changed.</summary>
    public static void ApplyTo(Player hero)
    {
        bool isOn = CheatSettings.CheatGodMode;
        hero.HealthSystem.SetCheatImmortal(isOn);
        FixedCanvasManager.InstanceOrNone?.SetCheatInvincibilityHudActive(isOn);
    }

    /// <param name="part">0.2 for a fifth more.</param>
    public static void CheatAddAttackPercent(float part)
    {
        Stats?.AddModifier(StatType.Attack, new(part, ModifierType.Percent, _attack, StatModifierLayer.Etc));
        Stats?.SetDirty();
    }

    public static void CheatResetAttackBonus() => Stats?.RemoveAllModifiersFromSource(_attack);

    /// <param name="percentagePoints">The chance runs from 0 to 100.</param>
    public static void CheatAddCriticalRate(float percentagePoints) =>
        Add(StatType.CriticalRate, percentagePoints, _critical);

    /// <summary>A hero whose own chance is higher keeps it.</summary>
    public static void CheatSetCriticalRate(float targetPercentage)
    {
        CheatResetCriticalRate();
        if (Hero is { } hero)
            CheatAddCriticalRate(Math.Max(0, targetPercentage - hero.CriticalRate));
    }

    public static void CheatResetCriticalRate() => TakeBack(_critical);

    /// <summary>Returns a chance from 0 to 1, also for a stat that counts in percent.</summary>
    public static float NormalizeDefenceChance(float raw) => Math.Clamp(raw >= 1 ? raw * 0.01f : raw, 0, 1);

    /// <param name="chance">0.1 for ten percent.</param>
    public static void CheatAddDefenceChance(float chance)
    {
        if (Hero is { } hero)
            Add(StatType.DefenceRate, hero.DefenceRate >= 1 ? chance * 100 : chance, _defence);
    }

    public static void CheatSetDefenceChance(float targetChance)
    {
        CheatResetDefenceChance();
        if (Hero is { } hero)
            CheatAddDefenceChance(Math.Max(0, targetChance - NormalizeDefenceChance(hero.DefenceRate)));
    }

    public static void CheatResetDefenceChance() => TakeBack(_defence);

    static void Add(StatType stat, float value, object owner)
    {
        if (value == 0 || Stats is not { } stats)
            return;
        stats.AddModifier(stat, new(value, ModifierType.Const, owner, StatModifierLayer.Run));
        stats.ForceRecalculate();
    }

    static void TakeBack(object owner)
    {
        Stats?.RemoveAllModifiersFromSource(owner);
        Stats?.ForceRecalculate();
    }
}
