using Engine;

/// <summary>
/// Some foes get up once more when they are beaten. Nothing hurts them then, and soon they fall for good.
/// </summary>
public sealed class KarmaNegativeNormalEnemyImmediateKillResistEffect : KarmaNegativeEffect
{
    const float LeastSeconds = 0.1f;

    public required float resistChance,
        surviveDurationSeconds;
    public required int hpAfterResist;

    public override void Begin(WorkingCard card)
    {
        HashSet<Ref<Enemy>> hasGotUp = [];
        card.Listen(() => HealthSystem.OnAnyDamageApplied += Hear, () => HealthSystem.OnAnyDamageApplied -= Hear);

        void Hear(HealthSystem struck, DamageInfo hit) => Watch(card, hasGotUp, struck);
    }

    public override object[] GetDescriptionArguments() => [Percent(resistChance)];

    /// <summary>
    /// Listens only to a hit that beats a foe, and acts after all that the foe itself can do against it.
    /// </summary>
    void Watch(WorkingCard card, HashSet<Ref<Enemy>> hasGotUp, HealthSystem struck)
    {
        if (
            struck is not { CurrentHp: < 1, Faction: Faction.Enemy }
            || struck.Object.Get<Enemy>() is not { IsDie: false, IsElite: false } foe
            || foe is EnemyBoss
        )
            return;
        struck.OnFatalDamage += Resist;

        bool Resist(DamageInfo fatal)
        {
            struck.OnFatalDamage -= Resist;
            // The foe still has a last blow, or only feigns its death.
            if (foe.IsDying || struck.IsImmortal || hasGotUp.Contains(foe) || Game.Of<IChance>().Part() >= resistChance)
                return false;
            hasGotUp.Add(foe);
            GetUp(card, foe);
            return true;
        }
    }

    void GetUp(WorkingCard card, Enemy foe)
    {
        float seconds = Math.Max(LeastSeconds, surviveDurationSeconds);
        foe.GetUp(Math.Max(1, hpAfterResist), seconds);
        card.ShowOn(foe);
        Ref<Enemy> meant = foe;
        KarmaManager.Instance.After(seconds, () =>
        {
            if (meant.Now is { IsDie: false, HealthSystem: var still })
                still.SetCurrentHealth(0, still.CurrentShield);
        });
    }
}
