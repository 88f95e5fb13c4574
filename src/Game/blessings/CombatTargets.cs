/// <summary>The enemies of the room in play that can be fought now, in the order in which they came. Those who have risen for the hero are none.</summary>
public static class CombatTargets
{
    public static bool AreInRoom
    {
        get
        {
            if (GameManager.Instance?.CurrentRoom is { IsAlive: true } room)
                foreach (Enemy enemy in room.SpawnedEnemies)
                    if (!enemy.IsDisciple && room.IsValidCombatTarget(enemy)) return true;
            return false;
        }
    }

    /// <param name="into">Emptied first.</param>
    public static void InRoom(List<Enemy> into)
    {
        into.Clear();
        if (GameManager.Instance?.CurrentRoom is { IsAlive: true } room)
            foreach (Enemy enemy in room.SpawnedEnemies)
                if (!enemy.IsDisciple && room.IsValidCombatTarget(enemy)) into.Add(enemy);
    }
}
