/*
 * Pulls items in the current room towards the hero. Update scans the room's tracked items at
 * intervals and hands near ones to Pull, which remembers those in flight so that the next scan
 * skips them. When the effect ends, the pulls still running are cancelled.
 */
using System.Numerics;

public sealed class MagnetOfGreedBuff : BlessBuff
{
    /// <summary>In cells, to each side.</summary>
    public required float range;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveMagnetOfGreedEffect(player, instance, this);
}

/// <summary>Things on the floor near the hero fly to him.</summary>
public sealed class ActiveMagnetOfGreedEffect(Player player, BlessInstance instance, MagnetOfGreedBuff buff)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    const float SecondsBetween = 0.15f;

    readonly HashSet<ItemEntity> _magnetActiveItems = [];
    double _next;

    // Each pull takes itself off the list when it ends.
    protected override void Begin() =>
        AtEnd(() =>
        {
            // Loops over a copy, because an ending pull removes its item from the set, which must
            // not happen while the set is being enumerated.
            foreach (ItemEntity item in _magnetActiveItems.ToArray())
                item.CancelMagnetMoveAndSnapToGrid();
        });

    protected override void RecalculateStats() { }

    public void Update(float deltaTime)
    {
        if (!Hero.Clock.IsOver(_next) || GameManager.Instance.CurrentRoom is not { IsAlive: true } room)
            return;
        // Set only after a living room was found, so without one the next Update tries again at
        // once.
        _next = Hero.Clock.Time + SecondsBetween;
        for (int i = 0; i < room.SpawnedTrackedItems.Count; i++)
            if (IsNear(room.SpawnedTrackedItems[i]) && !_magnetActiveItems.Contains(room.SpawnedTrackedItems[i]))
                Pull(room.SpawnedTrackedItems[i]);
    }

    void Pull(ItemEntity item)
    {
        // Only an accepted pull is remembered. A refused item stays out of the set and is tried
        // again at the next scan.
        if (item.MagnetizeTo(Hero, () => _magnetActiveItems.Remove(item), speedMultiplier: 1))
            _magnetActiveItems.Add(item);
    }

    /// <summary>
    /// Compares each axis by itself, so the area is a square: at a range of 2, an item 2 across and
    /// 2 up is still near.
    /// </summary>
    bool IsNear(ItemEntity item)
    {
        Vector2 way = Vector2.Abs(item.Object.Position - Hero.Object.Position);
        return way.X <= buff.range && way.Y <= buff.range;
    }
}
