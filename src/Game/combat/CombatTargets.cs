using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>Tells whom the hero, and everybody who fights for him, may attack now.</summary>
public static class CombatTargets
{
    /// <summary>Whether any enemy of the room in play can be fought.</summary>
    public static bool AreInRoom => Has(static _ => true);

    /// <summary>
    /// As <see cref="AreInRoom"/>, but without the spines that a boss has left behind, which do nothing.
    /// </summary>
    public static bool AreFighting => Has(static enemy => enemy is not EnemyMagraSpine);

    /// <summary>The hero has won the room, so nothing that its foes have left behind may kill him any more.</summary>
    public static bool AreBeaten =>
        GameManager.Instance.CurrentRoom is { IsAlive: true, IsCleared: true } && !AreFighting;

    /// <summary>All enemies of the current room that can be fought, in the order in which they appeared.</summary>
    /// <param name="into">Cleared before it is filled.</param>
    public static void InRoom(List<Enemy> into)
    {
        into.Clear();
        if (GameManager.Instance.CurrentRoom is { IsAlive: true } room)
            foreach (Enemy enemy in room.SpawnedEnemies)
                if (CanBeFought(enemy, room))
                    into.Add(enemy);
    }

    /// <summary>
    /// An enemy who can be hit and isn't behind walls. Charmed ones are on nobody's side, so they are spared.
    /// </summary>
    public static bool IsFoe([NotNullWhen(true)] IDamageable? body) =>
        body is { Faction: Faction.Enemy, IsHittable: true }
        && (body.Object.GetInParents<Enemy>() is not { } enemy || RoomController.IsEnemyValidCombatTarget(enemy));

    public static bool IsFoe(Enemy enemy) => enemy.IsAlive && IsFoe(enemy.HealthSystem);

    /// <summary>Also false once the object has gone back to the pool.</summary>
    public static bool IsFoe([NotNullWhen(true)] SceneObject? thing) =>
        thing is { IsActive: true } && IsFoe(thing.GetInParents<IDamageable>());

    /// <summary>It is asked in many steps, so it allocates nothing.</summary>
    static bool Has(Predicate<Enemy> isMeant)
    {
        if (GameManager.Instance.CurrentRoom is not { IsAlive: true } room)
            return false;
        IReadOnlyList<Enemy> all = room.SpawnedEnemies;
        for (int i = 0; i < all.Count; i++)
            if (isMeant(all[i]) && CanBeFought(all[i], room))
                return true;
        return false;
    }

    /// <summary>Disciples are fallen enemies who now fight for the hero.</summary>
    static bool CanBeFought(Enemy enemy, RoomController room) => !enemy.IsDisciple && room.IsValidCombatTarget(enemy);
}
