/// <summary>
/// Remembers which blows of a hero have counted already, for what it gains once for each blow, however many foes that
/// hits.
/// </summary>
public sealed class HitWaves
{
    /// <summary>
    /// How many blows are remembered at most, and how many of the newest are kept then. Older ones can't hit anybody
    /// any more.
    /// </summary>
    const int Most = 64,
        Kept = 32;

    readonly Dictionary<AttackData, HashSet<int>> _seen = [];

    /// <summary>Counts the blow. False when it has counted already.</summary>
    /// <param name="serial">The number of the blow. Below 1 for hits that belong to none: each of them counts.</param>
    public bool TryCount(AttackData attack, int serial)
    {
        if (serial < 1)
            return true;
        if (!_seen.TryGetValue(attack, out HashSet<int>? waves))
            _seen[attack] = waves = [];
        if (!waves.Add(serial))
            return false;
        if (waves.Count > Most)
        {
            int newest = waves.Max();
            waves.RemoveWhere(old => old < newest - Kept);
        }
        return true;
    }

    /// <summary>Call it when the hero begins anew, since the blows are then numbered from 1 again.</summary>
    public void Forget() => _seen.Clear();
}
