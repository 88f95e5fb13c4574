/// <summary>Adds to a hero's stats what the player's account has earned, in a fixed order.</summary>
public sealed partial class AttributeSystem
{
    protected override void Enabled()
    {
        // Enemies subscribe too, since only Initialize tells whose stats these are. The handlers do nothing for them.
        KarmaManager.Instance.OnPermanentKarmaChanged += AddKarmaUpgrades;
        AstraManager.Instance.OnAstraChanged += AddAstraUpgrades;
    }

    protected override void Disabled()
    {
        KarmaManager.Instance.OnPermanentKarmaChanged -= AddKarmaUpgrades;
        AstraManager.Instance.OnAstraChanged -= AddAstraUpgrades;
    }

    /// <summary>Replaces the bonuses of all hero stories that the player has completed.</summary>
    public void ApplyHeroDictionaryStatRewards()
    {
        if (!_isPlayer)
            return;
        RemoveAllModifiersFromSource(HeroDictionarySource, emitDirty: false);
        // The list is stored, so it may name a story twice.
        foreach (string id in SaveLoadDataManager.Instance.Local.completedHeroDictionaryIds.Distinct())
        {
            if (DataManager.Instance.HeroDictionaryDB.GetEntryById(id)?.statReward is not { amount: not 0 } reward)
                continue;
            AddActionModifier(
                reward.statType,
                new(reward.amount, reward.modifierType, HeroDictionarySource, StatModifierLayer.Meta)
            );
        }
        SetDirty();
    }

    void AddPermanentStats(Player hero)
    {
        AddKarmaUpgrades();
        EquipmentManager.Instance.ApplyPermanentUpgradesTo(this);
        StoneManager.Instance.ApplyPermanentUpgradesTo(this);
        AddAstraUpgrades();
        ApplyHeroDictionaryStatRewards();
        SupportPassiveManager.Instance.ApplyPermanentUpgradesTo(this, hero);
        Player.ApplyBaseActionSpeedMetaModifier(this);
        hero.ApplyBreakthroughBonuses();
        ActionSpeedBoostManager.ApplyCurrentBoostModifier(this);
    }

    void AddKarmaUpgrades()
    {
        if (_isPlayer)
            KarmaManager.Instance.ApplyPermanentUpgradesTo(this);
    }

    void AddAstraUpgrades()
    {
        if (_isPlayer)
            AstraManager.Instance.ApplyPermanentUpgradesTo(this);
    }
}
