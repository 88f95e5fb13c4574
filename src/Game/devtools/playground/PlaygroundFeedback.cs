/*
 * Each key triggers one kind of feedback through the game's own managers and health system, so
 * that the effects look as they do in play. The hits, healing, gold and key use change real state
 * and are not just drawn. What needs a hero looks it up at the key press, and most of these calls
 * do without one.
 */
using Engine;

/// <summary>
/// Number keys show what appears over the world: a hail of damage numbers, healing, pickups, and words over somebody's
/// head.
/// </summary>
public sealed class PlaygroundFeedback : Tryout
{
    public required Picture[] loot;

    /// <summary>
    /// Searched for at each use, because the hero in the scene can be replaced. Null if there is
    /// none.
    /// </summary>
    Player? Hero => Game.Scenes.Find<Player>();

    protected override void Created()
    {
        On("hail", Key.Digit5, Hail);
        On("heal", Key.Digit6, Heal);
        On("pick-up", Key.Digit7, PickUp);
        On("say", Key.Digit8, Say);
        On("talk", Key.Digit9, Talk);
        On("fall", Key.Digit0, () => Hero?.HealthSystem.TakeDamage(new() { DamageAmount = 100_000 }));
    }

    /// <summary>Hits everybody, and shows more numbers on other cells until there are 20.</summary>
    void Hail()
    {
        const int Count = 20;
        IChance chance = Game.Of<IChance>();
        var bodies = new List<Character>();
        Object.Parent?.GetAllInChildren(bodies);
        foreach (Character body in bodies)
            body.HealthSystem.TakeDamage(
                new DamageInfo { DamageAmount = chance.Next(1, 40), IsCritical = chance.Part() < 0.3f }
            );
        // Bodies already hit count towards the 20, so 3 bodies leave 17 numbers. They fill rows of
        // four: i = 5 lands at (2, 1.5). The power of ten spreads the values over different
        // lengths: a part of 0 gives 10, one of 0.5 gives 1000.
        for (int i = bodies.Count; i < Count; i++)
            DamageNumberManager.Instance.ShowNumber(
                new(
                    new(i % 4 * 2, i / 4 * 1.5f, 0),
                    (int)MathF.Pow(10, 1 + 4 * chance.Part()),
                    chance.Part() < 0.3f ? DamageNumberStyle.Critical : DamageNumberStyle.Normal
                )
            );
    }

    void Heal()
    {
        Hero?.HealthSystem.Heal(25);
        Hero?.HealthSystem.AddShield(12);
    }

    void PickUp()
    {
        ItemPickupIconManager.Instance.ShowItemIcon(Game.Of<IChance>().Pick(loot), Hero?.Object, 1.1f);
        ItemManager items = ItemManager.Instance;
        SaveLoadDataManager.Instance.Runtime.inventory.gold += 50;
        // The gold field is written directly, so the change has to be announced by hand.
        items.NotifyGoldChanged();
        items.UseKey(1);
    }

    void Say()
    {
        InGameMessageManager messages = InGameMessageManager.Instance;
        messages.ShowLocalizedMessage("UI_No_Key", Hero?.Object, Color.Parse("#ffc63d"));
        messages.ShowPersistentLocalizedMessage("playground.dummy", Game.Scenes.Find<PlaygroundDummy>()?.Object);
    }

    /// <summary>Until the key is pressed again.</summary>
    void Talk()
    {
        if (Hero is not { } hero)
            return;
        WorldSpaceCanvasRoot canvas = WorldSpaceCanvasRoot.Instance;
        // The canvas itself knows whether a bubble is open, so no flag is kept here that could
        // disagree with it.
        if (canvas.HasActiveSpeechBubble)
            canvas.HideSpeechBubble();
        else
            canvas.ShowSpeechBubble(hero.Object, "playground.talk");
    }
}
