/// <summary>
/// The player's changes that the server hasn't confirmed yet. Lists that come meanwhile lack them, so they are added to
/// each one.
/// </summary>
public sealed class UnconfirmedStones
{
    readonly Dictionary<string, bool> _protected = [];
    readonly Dictionary<string, bool[]> _locks = [];
    readonly HashSet<string> _broken = [];
    readonly Dictionary<string, List<StoneSubOption>> _options = [];
    readonly Dictionary<string, StonePromoteSnapshot> _promoted = [];

    /// <summary>The stone in each socket, by its identifier; null when no socket was changed.</summary>
    string?[]? _slots;

    public void Protect(StoneInstance stone) => _protected[stone.InstanceID] = stone.IsProtected;

    public void Lock(StoneInstance stone) => _locks[stone.InstanceID] = stone.CopyOptionLocks();

    public void Arrange(StoneInstance?[] slots) => _slots = [.. slots.Select(static stone => stone?.InstanceID)];

    /// <summary>The server's newest answer has all settings in it.</summary>
    public void ForgetSettings()
    {
        _protected.Clear();
        _locks.Clear();
        _slots = null;
    }

    public void Break(string id) => _broken.Add(id);

    /// <summary>False when the stone was already forgotten here.</summary>
    public bool ForgetBroken(string id) => _broken.Remove(id);

    public void Reroll(StoneInstance stone) => _options[stone.InstanceID] = [.. stone.SubOptions];

    public void ForgetReroll(string id) => _options.Remove(id);

    /// <summary>A promotion opens all locks of the stone.</summary>
    public void Promote(StoneInstance stone)
    {
        _promoted[stone.InstanceID] = StonePromoteSnapshot.Of(stone);
        _locks.Remove(stone.InstanceID);
    }

    public StonePromoteSnapshot? PromotionOf(string id) => _promoted.GetValueOrDefault(id);

    public void ForgetPromotion(string id) => _promoted.Remove(id);

    /// <summary>Called when another account begins to play.</summary>
    public void Forget()
    {
        ForgetSettings();
        _broken.Clear();
        _options.Clear();
        _promoted.Clear();
    }

    /// <summary>
    /// Makes the changes again on stones that were just made from a list. A promoted stone has the options that were
    /// rolled before, and only options that are there can be locked: so the rolls come first and the locks last.
    /// </summary>
    public void LayOver(OwnedStones stones)
    {
        stones.Loose.RemoveAll(stone => _broken.Contains(stone.InstanceID));
        for (int slot = 0; slot < stones.Worn.Length; slot++)
            if (stones.Worn[slot] is { } stone && _broken.Contains(stone.InstanceID))
                stones.Worn[slot] = null;
        foreach ((string id, List<StoneSubOption> options) in _options)
            stones.Find(id)?.ReplaceSubOptions(options);
        foreach ((string id, StonePromoteSnapshot promoted) in _promoted)
            if (stones.Find(id) is { } stone)
            {
                promoted.Restore(stone);
                stone.ClearOptionLocks();
            }
        if (_slots is not null)
            PutInto(_slots, stones);
        foreach ((string id, bool isProtected) in _protected)
            stones.Find(id)?.SetProtected(isProtected);
        foreach ((string id, bool[] locks) in _locks)
            stones.Find(id)?.SetOptionLocks(locks);
    }

    static void PutInto(string?[] slots, OwnedStones stones)
    {
        // A list from the server or the disk might name a stone twice.
        StoneInstance[] all =
        [
            .. stones.Loose.Concat(stones.Worn.OfType<StoneInstance>()).DistinctBy(static stone => stone.InstanceID),
        ];
        stones.Clear();
        for (int slot = 0; slot < slots.Length; slot++)
            stones.Worn[slot] = Array.Find(all, stone => stone.InstanceID == slots[slot]);
        stones.Loose.AddRange(all.Except(stones.Worn.OfType<StoneInstance>()));
    }
}
