/// <summary>What a hero's account adds to its stats, in the order in which it is added.</summary>
public sealed partial class AttributeSystem
{
    protected override void Enabled()
    {
        // Enemies listen too, and add nothing: whose stats these are is only known later.
        KarmaManager.Instance.OnPermanentKarmaChanged += AddKarmaUpgrades;
        AstraManager.Instance.OnAstraChanged += AddAstraUpgrades;
    }

    protected override void Disabled()
    {
        KarmaManager.Instance.OnPermanentKarmaChanged -= AddKarmaUpgrades;
        AstraManager.Instance.OnAstraChanged -= AddAstraUpgrades;
    }

    /// <summary>Adds them anew from all stories that the player has completed.</summary>
    public void ApplyHeroDictionaryStatRewards()
    {
        if (!_isPlayer)
            return;
        RemoveAllModifiersFromSource(HeroDictionarySource, emitDirty: false);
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
