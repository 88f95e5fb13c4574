/// <summary>
/// The hero's shield is one number with three parts: what he has bought in the karma shop, what his equipment gives,
/// and the rest from all other sources. The first two are granted again at each load, so the save holds only the rest.
/// </summary>
public sealed class KarmaShield(KarmaManager karma)
{
    /// <summary>How much of the shield comes from the karma shop.</summary>
    public int Given { get; private set; }

    /// <param name="refills">Whether the hero gets back what he has lost of the granted parts.</param>
    public void Sync(Player? hero, bool refills)
    {
        if (hero is not { RuntimeInitializationSucceeded: true, HealthSystem: var health })
            return;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        int now = health.CurrentShield,
            bought = TargetOf(hero),
            worn = EquipmentManager.Instance.GetComputedEquipmentShieldTarget(hero),
            granted = bought + worn;
        SaveLoadDataManager.PlayerRuntime kept = save.GetPlayerRuntime(hero.playerIndex);
        int rest = kept.shield;
        // A hero who has just been loaded has only the rest, and hasn't lost anything.
        bool isLoaded = now == rest;
        int lost = granted + rest - now;
        // What is missing counts as lost from the granted parts if it is at most half of them. Otherwise the rest is
        // only what he has beyond them, so it shrinks even without a blow when they have just grown a lot.
        if (now > 0 && !isLoaded && lost > granted / 2)
        {
            rest = Math.Max(0, now - granted);
            kept.shield = rest;
        }
        Given = bought;
        EquipmentManager.Instance.SetEquipmentShieldContributionForSync(hero, worn);
        int whole = granted + rest,
            next = refills || now >= whole ? whole : now;
        if (next != now)
            health.SetCurrentHealth(health.CurrentHp, next);
        if (bought < 1 || save.ActiveRun.inventory.karmaShopSessionShieldAmount == bought)
            return;
        save.ActiveRun.inventory.karmaShopSessionShieldAmount = bought;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    public void Clear() => Given = 0;

    /// <summary>
    /// How much shield the hero has bought. A value up to 1 is a fraction of his maximum health, without what karma
    /// cards have changed of that.
    /// </summary>
    int TargetOf(Player hero)
    {
        float value = karma.Levels.ValueOf(KarmaShopStatType.Shield);
        if (value <= 0 || hero.MaxHp <= 0)
            return 0;
        float byCards = hero.AttributeSystem.SumRunLayerHpPercentFromSource(static source =>
            source is WorkingCard { Record: KarmaPositiveMaxHpBoostEffect or KarmaNegativeMaxHpReductionEffect }
        );
        return (int)MathF.Round(value <= 1 ? value * hero.MaxHp / (1 + byCards) : value);
    }
}
