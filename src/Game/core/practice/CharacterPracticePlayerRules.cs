using Engine;

/// <summary>Nobody falls while he practises: a blow that would kill leaves 1.</summary>
public sealed class CharacterPracticePlayerRules : Component
{
    HealthSystem? _health;

    public static void Attach(Player hero)
    {
        if (hero.Object.Get<CharacterPracticePlayerRules>() is null)
            hero.Object.Add(new CharacterPracticePlayerRules());
    }

    protected override void Enabled()
    {
        _health = Object.Get<HealthSystem>();
        if (_health is not null)
            _health.OnFatalDamage += PreventDeath;
    }

    protected override void Disabled()
    {
        if (_health is not null)
            _health.OnFatalDamage -= PreventDeath;
    }

    bool PreventDeath(DamageInfo fatal)
    {
        _health?.SetCurrentHealth(1, _health.CurrentShield);
        return _health is not null;
    }
}
