/*
 * Heals or strengthens the followed hero when he gains a blessing, kills an enemy or revives.
 * Spawn and despawn events decide who is followed, and Follow moves the blessing subscription
 * along with him. The amounts are read from AstraManager at the time of each event, so a gift
 * gained in between counts from the next one.
 */
using Engine;

/// <summary>
/// The gifts that wait for something to happen to the hero. What the others add to his stats is in
/// <see cref="AstraStats"/>.
/// </summary>
public sealed class AstraGiftsInPlay : Component
{
    Ref<Player> _hero;

    static AstraManager Astra => AstraManager.Instance;

    protected override void Enabled()
    {
        EventManager events = EventManager.Instance;
        events.OnPlayerSpawned += Follow;
        events.OnPlayerDespawned += Leave;
        events.OnEnemyDied += Feast;
        events.OnPlayerRevived += Rise;
    }

    protected override void Disabled()
    {
        EventManager events = EventManager.Instance;
        events.OnPlayerSpawned -= Follow;
        events.OnPlayerDespawned -= Leave;
        events.OnEnemyDied -= Feast;
        events.OnPlayerRevived -= Rise;
        // Takes the blessing handler off the hero too, as it hangs on him and not on the event
        // manager.
        Follow(null);
    }

    void Follow(Player? next)
    {
        // The old subscription goes first, so a hero who is announced twice still has just one.
        if (_hero.Now is { } before)
            before.currentPlayerBlesses.onGetBlessingEvent -= Bless;
        _hero = next;
        if (next is not null)
            next.currentPlayerBlesses.onGetBlessingEvent += Bless;
    }

    void Leave(Player gone)
    {
        // Another player's departure leaves the followed hero alone.
        if (gone == _hero.Now)
            Follow(null);
    }

    static void Bless(Player hero) => Heal(hero, Astra.GetTotalRewardValue(AstraRewardType.HealOnBlessAcquirePercent));

    void Feast(Enemy fallen)
    {
        // One draw is made for all gifts together: with a chance of 0.05 each, three gifts compare
        // it with 0.15. A hero below 1 HP gets nothing.
        if (
            _hero.Now is { HealthSystem.CurrentHp: >= 1 } hero
            && Astra.GetRewardCount(AstraRewardType.ChanceHealOnKill) is >= 1 and var count
            && Game.Of<IChance>().Part() < count * Astra.Config.healOnKillChance
        )
            Heal(hero, Astra.Config.healOnKillPercent);
    }

    void Rise(Player hero)
    {
        if (hero != _hero.Now)
            return;
        // Rewards are in percent and the attack bonus is a fraction, so 20 is passed on as 0.2.
        if (Astra.GetTotalRewardValue(AstraRewardType.AttackPercentOnRevive) is > 0 and var percent)
            Astra.RaiseRevivalAttack(percent / 100);
        Heal(hero, Astra.GetTotalRewardValue(AstraRewardType.ReviveHealPercent));
    }

    static void Heal(Player hero, float percent)
    {
        // Zero or less means no heal at all.
        if (percent > 0)
            hero.HealthSystem.Heal(hero.HealthSystem.GetAmountFromMaxHpPercent(percent / 100));
    }
}
