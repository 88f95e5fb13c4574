/// <summary>Survives a fatal hit for a few seconds. Meanwhile it blinks, and nothing can hurt it.</summary>
sealed class ImmortalElite(Enemy enemy) : EliteRule(enemy)
{
    const float SurviveSeconds = 3;

    double? _end;

    public override EliteVariantType Variant => EliteVariantType.Immortal;
    protected override string Aura => "immortal-aura";

    public override void Begin()
    {
        base.Begin();
        Enemy.HealthSystem.OnFatalDamage += Resist;
        Enemy.HealthSystem.OnBeforeDamageTaken += Refuse;
    }

    public override void End()
    {
        base.End();
        Enemy.HealthSystem.OnFatalDamage -= Resist;
        Enemy.HealthSystem.OnBeforeDamageTaken -= Refuse;
        if (_end is null)
            return;
        Enemy.ResetColorInstant();
        Enemy.HealthSystem.ReleaseImmortal();
    }

    protected override void Update()
    {
        if (_end is { } end && Enemy.Clock.IsOver(end))
            Enemy.HealthSystem.ForceKill();
    }

    /// <summary>Needed besides the immortality itself, which ends early if the enemy vanishes and comes back.</summary>
    bool Refuse(DamageInfo hit) => _end is not null;

    bool Resist(DamageInfo fatal)
    {
        _end = Enemy.Clock.Time + SurviveSeconds;
        Enemy.GetUp(health: 1, SurviveSeconds);
        return true;
    }
}
