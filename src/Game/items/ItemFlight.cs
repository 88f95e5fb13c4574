using System.Collections;
using System.Numerics;
using Engine;

/// <summary>The flight of an item to somebody whose magnet pulls it.</summary>
sealed class ItemFlight(ItemEntity item)
{
    /// <summary>How long an item lies where everybody sees it before anything can pull it.</summary>
    public const float HangSeconds = 0.45f;

    // For items that fly to the hero by themselves.
    const float TryEverySeconds = 0.125f,
        SpeedFactor = 1.75f,
        InRowSeconds = 0.06f;
    const int InRow = 8;

    Routine? _routine;
    Action? _ended;

    public bool IsUnderWay => _routine is not null;

    /// <summary>
    /// Gives the hero at once all that flies to him by itself. Called when he leaves the room or his run ends, since it
    /// would be lost then.
    /// </summary>
    public static void FinishAll() => Finish(static _ => true);

    /// <summary>
    /// Gives the hero only the gold that flies to him, before it is counted. The rest is better seen when he has time
    /// for it.
    /// </summary>
    public static void FinishGold() => Finish(static kind => kind is CurrencyItem { gold: > 0 });

    /// <param name="ended">Called once, however the flight ends.</param>
    public void Begin(Character collector, float speedFactor, Action? ended)
    {
        item.trail?.IsOn = true;
        _ended = ended;
        _routine = item.Run(Co_Fly(collector, speedFactor));
    }

    public void End() => EndSilently()?.Invoke();

    /// <summary>Ends the flight, and leaves it to the caller to tell the listener.</summary>
    public Action? EndSilently()
    {
        _routine?.Stop();
        Action? ended = _ended;
        _routine = null;
        _ended = null;
        item.trail?.IsOn = false;
        return ended;
    }

    /// <summary>
    /// Lets the item fly to the hero by itself. Keeps trying, since there may be no hero yet, or another magnet may let
    /// the item go.
    /// </summary>
    public IEnumerator Co_FlyToHero()
    {
        // The items of a heap fly one after the other, so that each is seen and heard.
        double next = item.Clock.Time + HangSeconds + item.PickupSpawnSeq % InRow * InRowSeconds;
        Wait pause = Wait.Until(() => item.Clock.IsOver(next));
        while (true)
        {
            yield return pause;
            item.MagnetizeTo(GameManager.Instance.ActivePlayer, null, SpeedFactor);
            next = item.Clock.Time + TryEverySeconds;
        }
    }

    static void Finish(Predicate<Item> isMeant)
    {
        if (GameManager.Instance is not { CurrentRoom: { } room, ActivePlayer: { } hero })
            return;
        foreach (ItemEntity last in room.SpawnedTrackedItems.ToArray())
            if (last.thisItemData is { autoMagnetOnDrop: true } kind && isMeant(kind))
                last.BeCollected(hero);
    }

    IEnumerator Co_Fly(Character collector, float speedFactor)
    {
        Ref<Character> pulling = collector;
        SceneObject flying = item.Object;
        var pull = new MagnetPull(Vector2.Distance(flying.Position, collector.Object.Position), speedFactor);
        yield return null;
        while (pulling.Now is { IsActive: true } target)
        {
            Vector2 pocket = MagnetPull.PocketOf(target);
            if (MagnetPull.HasReached(flying.Position, pocket))
            {
                item.BeCollected(target);
                yield break;
            }
            flying.Position = pull.Next(flying.Position, pocket, item.Clock.Delta);
            item.UpdateSortingOrder();
            yield return null;
        }
        item.CancelMagnetMoveAndSnapToGrid();
    }
}
