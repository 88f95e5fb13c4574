/// <summary>
/// The hero's shield has three layers: that of the karma shop, that of his equipment, and the rest, which he loses
/// first. The save knows only the rest; the others are given anew at each load.
/// </summary>
public sealed class KarmaShield(KarmaManager karma)
{
    /// <summary>How much the layer of the karma shop holds now.</summary>
    public int Given { get; private set; }

    /// <param name="refills">Whether broken layers are given back too.</param>
    public void Sync(Player? hero, bool refills)
    {
        if (hero is not { RuntimeInitializationSucceeded: true, HealthSystem: { IsInitialized: true } health })
            return;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        int now = health.CurrentShield,
            given = TargetOf(hero),
            worn = EquipmentManager.Instance.GetComputedEquipmentShieldTarget(hero),
            sure = given + worn;
        SaveLoadDataManager.PlayerRuntime kept = save.GetPlayerRuntime(hero.playerIndex);
        int rest = kept.shield;
        // A hero who has just been loaded has nothing but the rest.
        bool isLoaded = now == rest;
        int lost = sure + rest - now;
        // A small loss is given back with what is sure. Only a greater one was at the cost of the rest.
        if (now > 0 && !isLoaded && lost > sure / 2)
        {
            rest = Math.Max(0, now - sure);
            kept.shield = rest;
        }
        Given = given;
        EquipmentManager.Instance.SetEquipmentShieldContributionForSync(hero, worn);
        int whole = sure + rest,
            next = refills || now >= whole ? whole : now;
        if (next != now)
            health.SetCurrentHealth(health.CurrentHp, next);
        if (given < 1 || save.ActiveRun.inventory.karmaShopSessionShieldAmount == given)
            return;
        save.ActiveRun.inventory.karmaShopSessionShieldAmount = given;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    public void Clear() => Given = 0;

    /// <summary>
    /// A bought value up to 1 is a fraction of the hero's health, without the changes of karma cards.
    /// </summary>
    int TargetOf(Player hero)
    {
        float value = karma.Levels.ValueOf(KarmaShopStatType.Shield);
        if (value <= 0 || hero.MaxHp <= 0)
            return 0;
        float byCards = hero.AttributeSystem.SumRunLayerHpPercentFromSource(static source =>
            source is KarmaPositiveMaxHpBoostEffect or KarmaNegativeMaxHpReductionEffect
        );
        return (int)MathF.Round(value <= 1 ? value * hero.MaxHp / (1 + byCards) : value);
    }
}
