/// <summary>
/// One opening of the refining screen, for one stone, with the roll that the journal keeps. Code that waits for the
/// server remembers its visit, and changes nothing once that visit is over.
/// </summary>
sealed class RefiningVisit(StoneInstance stone)
{
    readonly ItemMutationJournal.Scope _scope = ItemMutationJournal.Capture();
    readonly string _operation = "stone-reroll:" + stone.InstanceID;
    bool _isOver;

    /// <summary>The stone, which is made anew with each list of the server.</summary>
    public StoneInstance Stone { get; set; } = stone;
    public PendingReroll? Pending { get; private set; }

    /// <summary>
    /// Whether the journal was read. Until then no roll may begin, since an older one may wait there.
    /// </summary>
    public bool IsRead { get; private set; }
    public bool IsCurrent => !_isOver;

    /// <summary>The server has to be asked again what became of the last roll.</summary>
    public bool IsUnresolved => Pending is { phase: not RerollPhase.Paid };

    /// <summary>The server is being asked.</summary>
    public bool IsBusy { get; set; }

    /// <summary>The shards that will be left, shown while a roll is being paid.</summary>
    public int? ShardsLeft { get; set; }

    public void End() => _isOver = true;

    /// <param name="wasDamaged">Called when the journal can't be understood, so nobody knows what was paid.</param>
    public bool TryRead(Action wasDamaged)
    {
        if (
            !ItemMutationJournal.TryRead(
                _scope,
                _operation,
                out PendingReroll? pending,
                found => found.IsWholeFor(Stone.InstanceID),
                wasDamaged
            )
        )
            return false;
        (Pending, IsRead) = (pending, true);
        return true;
    }

    /// <summary>New options in place of those that aren't locked. Null when nothing can be rolled.</summary>
    public PendingReroll? Roll(bool[] locks) =>
        StoneManager.Instance.TryBuildRerollPreview(Stone, locks, out List<StoneSubOption>? rolled)
            ? new()
            {
                instanceId = Stone.InstanceID,
                chargeKey = Guid.NewGuid().ToString("N"),
                applyKey = Guid.NewGuid().ToString("N"),
                options = rolled,
                locks = [.. locks],
                rerollCountBefore = Stone.RerollCount,
                rarityBefore = Stone.CurrentRarity,
            }
            : null;

    /// <summary>False when the disk has refused; then all is as before.</summary>
    public bool TryKeep(PendingReroll? pending)
    {
        if (!ItemMutationJournal.TryWrite(_scope, _operation, pending))
            return false;
        Pending = pending;
        return true;
    }

    /// <inheritdoc cref="TryKeep"/>
    public bool TryMoveTo(RerollPhase phase)
    {
        if (Pending is not { } pending)
            return false;
        RerollPhase before = pending.phase;
        pending.phase = phase;
        if (TryKeep(pending))
            return true;
        pending.phase = before;
        return false;
    }
}
