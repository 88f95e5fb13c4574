/// <summary>What a hero's account adds to its stats, in the order in which it is added.</summary>
public sealed partial class AttributeSystem
{
    KarmaManager? _heardKarma;
    AstraManager? _heardAstra;

    protected override void Enabled()
    {
        _heardKarma = KarmaManager.Instance;
        _heardAstra = AstraManager.Instance;
        if (_heardKarma is not null)
            _heardKarma.OnPermanentKarmaChanged += AddKarmaUpgrades;
        if (_heardAstra is not null)
            _heardAstra.OnAstraChanged += AddAstraUpgrades;
    }

    protected override void Disabled()
    {
        if (_heardKarma is not null)
            _heardKarma.OnPermanentKarmaChanged -= AddKarmaUpgrades;
        if (_heardAstra is not null)
            _heardAstra.OnAstraChanged -= AddAstraUpgrades;
        (_heardKarma, _heardAstra) = (null, null);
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
            var modifier = new StatModifier(
                reward.amount,
                reward.modifierType,
                HeroDictionarySource,
                StatModifierLayer.Meta
            );
            if (reward.statType == StatType.MoveSpeed)
                AddActionSpeedModifier(modifier);
            else
                AddModifier(reward.statType, modifier);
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
