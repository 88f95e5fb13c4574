/*
 * Turns levels and gifts into stat modifiers and reacts to what happens to the hero in play.
 * ApplyPermanentUpgradesTo rebuilds the modifiers from the current levels, gifts and revival
 * bonus, under one shared source mark. The event handlers run from Created to Destroyed and act on
 * the bound hero, who is set on spawn and let go on despawn, on a scene change or when another
 * spawns.
 */
using Engine;

/// <summary>Gives the hero in play what the levels and gifts are worth.</summary>
public sealed partial class AstraManager
{
    /// <summary>
    /// Marks everything that the upgrades add to a hero's stats, so that it can be found and removed.
    /// </summary>
    static readonly object AstraSource = new();

    /// <summary>
    /// The hero whose blessing event is subscribed; change it only together with that subscription,
    /// as HandlePlayerSpawned and Unbind do.
    /// </summary>
    Ref<Player> _boundPlayer;

    /// <summary>
    /// Compares identity, so only modifiers marked with this very object count. The revival bonus
    /// carries the same mark and counts too.
    /// </summary>
    public static bool IsStableCombatPowerSource(object? source) => ReferenceEquals(source, AstraSource);

    /// <summary>Adds all bonuses to a hero's stats, in place of those that were added before.</summary>
    public void ApplyPermanentUpgradesTo(AttributeSystem stats)
    {
        // Removing first lets this be called repeatedly without bonuses piling up. The change
        // isn't announced here, but once at the end by SetDirty.
        stats.RemoveAllModifiersFromSource(AstraSource, emitDirty: false);
        Add(StatType.Hp, ModifierType.Const, GetHpBonusValue());
        Add(StatType.Attack, ModifierType.Const, GetAttackBonusValue());
        // Gifts for which AstraStats.Of gives no stat fail the pattern and are skipped.
        foreach (AstraRewardType gift in Enum.GetValues<AstraRewardType>())
            if (AstraStats.Of(gift, GetTotalRewardValue(gift)) is var (stat, type, amount))
                Add(stat, type, amount);
        // The bonus gathered from revivals is a fraction kept in the runtime save, so it survives
        // each rebuild. It goes to the Run layer, while levels and gifts go to Meta.
        if (Save.Runtime.player1.revivalAttack is > 0 and var raised)
            stats.AddModifier(StatType.Attack, new(raised, ModifierType.Percent, AstraSource, StatModifierLayer.Run));
        stats.SetDirty();

        void Add(StatType stat, ModifierType type, float amount)
        {
            // Levels or gifts worth nothing leave no modifier behind.
            if (amount > 0)
                stats.AddActionModifier(stat, new(amount, type, AstraSource, StatModifierLayer.Meta));
        }
    }

    public int ApplyHealingReceivedBonus(Player? player, int healAmount)
    {
        float percent = GetTotalRewardValue(AstraRewardType.HealingReceivedPercent);
        // Without a player, a heal or a bonus, the amount comes back unchanged.
        if (player is null || healAmount < 1 || percent <= 0)
            return healAmount;
        // Rounds to the nearest whole number, and halves to the even one: with 25 percent, 10
        // becomes 12.5 and then 12, and 1 stays 1.
        return (int)MathF.Round((percent / 100 + 1) * healAmount);
    }

    protected override void Created()
    {
        base.Created();
        // The base class may end this instance while creating it; such an instance must not listen
        // to events.
        if (!IsAlive)
            return;
        EventManager events = EventManager.Instance;
        events.OnPlayerSpawned += HandlePlayerSpawned;
        events.OnPlayerDespawned += HandlePlayerDespawned;
        events.OnEnemyDied += HandleEnemyDied;
        events.OnPlayerRevived += HandlePlayerRevived;
    }

    protected override void Destroyed()
    {
        // Unsubscribing below is harmless for an instance that never subscribed.
        Unbind();
        EventManager events = EventManager.Instance;
        events.OnPlayerSpawned -= HandlePlayerSpawned;
        events.OnPlayerDespawned -= HandlePlayerDespawned;
        events.OnEnemyDied -= HandleEnemyDied;
        events.OnPlayerRevived -= HandlePlayerRevived;
        base.Destroyed();
    }

    /// <summary>No event tells that a hero has gone with his scene.</summary>
    protected override void SceneLeft() => Unbind();

    void HandlePlayerSpawned(Player hero)
    {
        // Releases the previous hero, or the same one if he spawns again, so that a blessing is
        // handled once.
        Unbind();
        _boundPlayer = hero;
        hero.currentPlayerBlesses.onGetBlessingEvent += HandleNewBlessing;
    }

    void HandlePlayerDespawned(Player hero)
    {
        if (hero == _boundPlayer.Now)
            Unbind();
    }

    void Unbind()
    {
        if (_boundPlayer.Now is { } hero)
            hero.currentPlayerBlesses.onGetBlessingEvent -= HandleNewBlessing;
        // Cleared even if the hero no longer exists and there was nothing to unsubscribe from.
        _boundPlayer = default;
    }

    void HandleNewBlessing(Player hero) => Heal(hero, GetTotalRewardValue(AstraRewardType.HealOnBlessAcquirePercent));

    void HandleEnemyDied(Enemy enemy)
    {
        // Leaves when no hero is bound, when he has less than 1 HP or when he has no such gift;
        // otherwise count is set below.
        if (
            _boundPlayer.Now is not { HealthSystem.CurrentHp: >= 1 } hero
            || GetRewardCount(AstraRewardType.ChanceHealOnKill) is not (>= 1 and var count)
        )
            return;
        // The chance grows with the number of gifts, but the amount healed doesn't.
        if (Game.Of<IChance>().Part() < count * Config.healOnKillChance)
            Heal(hero, Config.healOnKillPercent);
    }

    void HandlePlayerRevived(Player hero)
    {
        if (hero != _boundPlayer.Now)
            return;
        if (GetTotalRewardValue(AstraRewardType.AttackPercentOnRevive) is > 0 and var percent)
        {
            // Adds up over revivals: two at 20 percent make 0.4. The sum enters the stats when
            // ApplyPermanentUpgradesTo next runs, so listeners are told of the change.
            Save.Runtime.player1.revivalAttack += percent / 100;
            OnAstraChanged.Tell("astra");
        }
        Heal(hero, GetTotalRewardValue(AstraRewardType.ReviveHealPercent));
    }

    static void Heal(Player hero, float percent)
    {
        // The percentage is of the hero's maximum HP, passed as a fraction: 5 becomes 0.05.
        if (percent > 0)
            hero.HealthSystem.Heal(hero.HealthSystem.GetAmountFromMaxHpPercent(percent / 100));
    }
}
