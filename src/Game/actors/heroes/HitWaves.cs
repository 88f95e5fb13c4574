/// <summary>
/// Which uses of its attacks have counted already, for what a hero gains once a blow however many that hits.
/// </summary>
public sealed class HitWaves
{
    /// <summary>
    /// How many uses are remembered at most, and how far back after a tidying. Older ones hit nobody any more.
    /// </summary>
    const int Most = 64,
        Kept = 32;

    readonly Dictionary<AttackData, HashSet<int>> _seen = [];

    /// <summary>Counts the use. False when it has counted already.</summary>
    /// <param name="serial">Below 1 for hits that belong to no use: each of them counts.</param>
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

    /// <summary>For a hero who is made anew: his attacks count their uses from the first one again.</summary>
    public void Forget() => _seen.Clear();
}
