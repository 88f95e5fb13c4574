using Engine;

/// <summary>
/// Lets a foe be struck for ever. It is removed when the practice ends, since the foe goes back to the pool.
/// </summary>
public sealed class PracticeFoe : Component
{
    const int CharacterPracticeEnemyHp = 9_999_999;

    Enemy Foe => Object.Need<Enemy>();

    static object Source => GameManager.CharacterPracticeHpOverrideSource;

    protected override void Enabled()
    {
        Foe.AttributeSystem.AddModifier(
            StatType.Hp,
            new(CharacterPracticeEnemyHp - Foe.HealthSystem.MaxHp, ModifierType.Const, Source, StatModifierLayer.Run)
        );
        Recover(default);
        Foe.HealthSystem.OnFatalDamage += Recover;
    }

    protected override void Disabled()
    {
        Foe.HealthSystem.OnFatalDamage -= Recover;
        Foe.AttributeSystem.RemoveAllModifiersFromSource(Source);
    }

    bool Recover(DamageInfo fatal)
    {
        Foe.HealthSystem.SetCurrentHealth(Foe.HealthSystem.MaxHp, 0);
        return true;
    }
}
