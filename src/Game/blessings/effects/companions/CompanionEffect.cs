using System.Numerics;
using Engine;

/// <summary>What stays with the hero for a while, chooses whom it fights, and starts attacks of its own.</summary>
public abstract class CompanionEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    /// <summary>The enemies in the hero's room, also the fallen.</summary>
    protected static IReadOnlyList<Enemy> RoomEnemies =>
        GameManager.Instance.CurrentRoom is { IsAlive: true } room ? room.SpawnedEnemies : [];

    /// <summary>The cell before the hero, for what sets out there wherever that leads.</summary>
    protected TargetingResult Ahead => new([Place + Facing]);

    protected static bool HasFoes()
    {
        IReadOnlyList<Enemy> all = RoomEnemies;
        for (int i = 0; i < all.Count; i++)
            if (CombatTargets.IsFoe(all[i]))
                return true;
        return false;
    }

    /// <summary>Picks one of the foes; all are equally likely.</summary>
    /// <param name="within">How many cells from the hero.</param>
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
            // The second takes the first one's place in half of all cases, the third one his in a third of them.
            if (Game.Of<IChance>().Next(0, known) == 0)
                picked = all[i];
        }
        return picked;
    }
}
