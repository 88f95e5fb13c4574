using Engine;

/// <summary>Nobody falls while he practises: a blow that would kill leaves 1.</summary>
public sealed class CharacterPracticePlayerRules : Component
{
    HealthSystem Health => Object.Need<HealthSystem>();

    public static void Attach(Player hero) => hero.Object.Add(new CharacterPracticePlayerRules());

    protected override void Enabled() => Health.OnFatalDamage += PreventDeath;

    protected override void Disabled() => Health.OnFatalDamage -= PreventDeath;

    bool PreventDeath(DamageInfo fatal)
    {
        Health.SetCurrentHealth(1, Health.CurrentShield);
        return true;
    }
}
