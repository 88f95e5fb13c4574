using System.Numerics;
using Engine;

/// <summary>Shows on number keys what the world tells: hits on all, healing, pickups, and words over somebody's head.</summary>
public sealed class PlaygroundFeedback : Component
{
    public required Picture[] loot;
    public required AnimatedCurrencyDisplay gold, keys;

    int _gold = 1200, _keys = 3;

    protected override void Created()
    {
        Input input = Game.Of<Input>();
        input.Add("hit-all", Key.Digit5).Pressed += HitAll;
        input.Add("heal", Key.Digit6).Pressed += Heal;
        input.Add("pick-up", Key.Digit7).Pressed += PickUp;
        input.Add("say", Key.Digit8).Pressed += Say;
        gold.SetValueInstant(_gold);
        keys.SetValueInstant(_keys);
    }

    void HitAll()
    {
        IChance chance = Game.Of<IChance>();
        var bodies = new List<Character>();
        Object.Parent?.GetAllInChildren(bodies);
        foreach (Character body in bodies)
            body.HealthSystem?.TakeDamage(new DamageInfo { DamageAmount = chance.Next(1, 40), IsCritical = chance.Part() < 0.3f });
    }

    void Heal()
    {
        Hero?.HealthSystem?.Heal(25);
        Hero?.HealthSystem?.AddShield(12);
    }

    void PickUp()
    {
        ItemPickupIconManager.Instance?.ShowItemIcon(Game.Of<IChance>().Pick(loot), Hero?.Object, 1.1f);
        gold.AnimateTo(_gold += 50);
        keys.AnimateTo(--_keys);
    }

    void Say()
    {
        if (InGameMessageManager.Instance is not { } messages) return;
        messages.ShowLocalizedMessage("UI_No_Key", Hero?.Object, Color.Parse("#ffc63d"));
        messages.ShowPersistentLocalizedMessage("playground.dummy", Game.Scenes.Find<PlaygroundDummy>()?.Object);
    }

    Player? Hero => Game.Scenes.Find<Player>();
}
