using Engine;

/// <summary>
/// Can be struck for ever. It is taken off when the practice ends, since the body goes back to the pool.
/// </summary>
public sealed class PracticeFoe : Component
{
    const int CharacterPracticeEnemyHp = 9_999_999;

    HealthSystem? _health;

    static object Source => GameManager.CharacterPracticeHpOverrideSource;

    protected override void Enabled()
    {
        _health = Object.Get<HealthSystem>();
        if (_health is null || Object.Get<Enemy>()?.AttributeSystem is not { } stats)
            return;
        stats.RemoveAllModifiersFromSource(Source);
        stats.AddModifier(
            StatType.Hp,
            new(CharacterPracticeEnemyHp - _health.MaxHp, ModifierType.Const, Source, StatModifierLayer.Run)
        );
        Recover(default);
        _health.OnFatalDamage += Recover;
    }

    protected override void Disabled()
    {
        if (_health is not null)
            _health.OnFatalDamage -= Recover;
        Object.Get<Enemy>()?.AttributeSystem.RemoveAllModifiersFromSource(Source);
    }

    bool Recover(DamageInfo fatal)
    {
        _health?.SetCurrentHealth(_health.MaxHp, 0);
        return true;
    }
}
