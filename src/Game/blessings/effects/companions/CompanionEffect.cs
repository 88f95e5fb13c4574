using System.Numerics;
using Engine;

/// <summary>Base class for effects that choose whom they fight, and start attacks of their own.</summary>
public abstract class CompanionEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    /// <summary>All enemies in the hero's room, including dead ones.</summary>
    protected static IReadOnlyList<Enemy> RoomEnemies =>
        GameManager.Instance.CurrentRoom is { IsAlive: true } room ? room.SpawnedEnemies : [];

    /// <summary>The cell in front of the hero, where something sets out.</summary>
    protected TargetingResult Ahead => new([Place + Facing]);

    protected static bool HasFoes()
    {
        IReadOnlyList<Enemy> all = RoomEnemies;
        for (int i = 0; i < all.Count; i++)
            if (CombatTargets.IsFoe(all[i]))
                return true;
        return false;
    }

    /// <summary>Picks a random enemy; all are equally likely.</summary>
    /// <param name="within">The greatest distance from the hero, in cells.</param>
    protected Enemy? PickFoe(float within = float.MaxValue)
    {
        Enemy? picked = null;
        int known = 0;
        IReadOnlyList<Enemy> all = RoomEnemies;
        for (int i = 0; i < all.Count; i++)
        {
            if (!CombatTargets.IsFoe(all[i]) || Vector2.Distance(all[i].Object.Position, Hero.Object.Position) > within)
                continue;
            known++;
            // The second one replaces the first with a chance of one half, the third one its predecessor with a third,
            // and so on. So all are equally likely in the end.
            if (Game.Of<IChance>().Next(0, known) == 0)
                picked = all[i];
        }
        return picked;
    }
}
