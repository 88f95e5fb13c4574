using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>Whom the hero and all that fights for him may fight now.</summary>
public static class CombatTargets
{
    /// <summary>Whether any enemy of the room in play can be fought.</summary>
    public static bool AreInRoom
    {
        get
        {
            if (GameManager.Instance.CurrentRoom is { IsAlive: true } room)
                foreach (Enemy enemy in room.SpawnedEnemies)
                    if (CanBeFought(enemy, room))
                        return true;
            return false;
        }
    }

    /// <summary>In the order in which they came.</summary>
    /// <param name="into">Emptied first.</param>
    public static void InRoom(List<Enemy> into)
    {
        into.Clear();
        if (GameManager.Instance.CurrentRoom is { IsAlive: true } room)
            foreach (Enemy enemy in room.SpawnedEnemies)
                if (CanBeFought(enemy, room))
                    into.Add(enemy);
    }

    /// <summary>Can be hit, and isn't behind walls. The charmed are on nobody's side, so they are spared.</summary>
    public static bool IsFoe([NotNullWhen(true)] IDamageable? body) =>
        body is { Faction: Faction.Enemy, CurrentDurability: > 0, IsHittable: true }
        && (body.Object.GetInParents<Enemy>() is not { } enemy || RoomController.IsEnemyValidCombatTarget(enemy));

    public static bool IsFoe(Enemy? enemy) => enemy is { IsAlive: true } && IsFoe(enemy.HealthSystem);

    /// <summary>As long as that life lasts.</summary>
    public static bool IsFoe([NotNullWhen(true)] SceneObject? thing) =>
        thing is { IsActive: true } && IsFoe(thing.GetInParents<IDamageable>());

    /// <summary>Whether the hero may fight that enemy. Disciples have risen for him.</summary>
    static bool CanBeFought(Enemy enemy, RoomController room) => !enemy.IsDisciple && room.IsValidCombatTarget(enemy);
}
