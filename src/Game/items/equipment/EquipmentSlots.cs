using Engine;
using static EquipmentService;

/// <summary>
/// The levels of the slots. The server decides them, but a raise is shown at once. If one fails, the server's levels
/// are shown again: a level doesn't say which raises have led to it, so the others couldn't be made anew on top.
/// </summary>
public sealed class EquipmentSlots(Action changed)
{
    readonly int[] _levels = new int[Enum.GetValues<EquipmentType>().Length],
        _confirmed = new int[Enum.GetValues<EquipmentType>().Length];

    /// <summary>Whether the levels are those of the server, so that it needn't be asked.</summary>
    bool _isKnown;

    /// <summary>Counts the changes, to notice an answer that is older than one of them.</summary>
    int _changes;

    /// <summary>How many raises wait for the server.</summary>
    int _raises;
    Task? _reading;

    public int this[EquipmentType slot] => _levels[(int)slot];

    public int Lowest => _levels.Min();

    /// <summary>What it costs to raise a slot from that level.</summary>
    public static Price PriceAfter(int level) =>
        new(
            ItemIDType.Grindstone,
            Game.Of<Content>()
                .Get<EquipmentSlotUpgradeCostConfig>(EquipmentSlotUpgradeCostConfig.ResourceName)
                .GetCostForStep(level)
        );

    public bool CanRaise(EquipmentType slot) =>
        this[slot] < EquipmentSlotUpgradeCostConfig.MaxLevel && PriceAfter(this[slot]).IsPayable;

    /// <summary>Asks the server for the levels, unless they are known.</summary>
    public Task Ensure()
    {
        if (_isKnown)
            return Task.CompletedTask;
        if (_reading is not { IsCompleted: false })
            _reading = Read(forceRefresh: false);
        return _reading;
    }

    public void Show(EquipmentType slot, int level)
    {
        _changes++;
        _levels[(int)slot] = Math.Clamp(level, 0, EquipmentSlotUpgradeCostConfig.MaxLevel);
        changed();
    }

    public void Take(int earring, int necklace, int ring, int bracelet)
    {
        _changes++;
        _isKnown = true;
        // In the order of EquipmentType.
        int[] told = [earring, necklace, ring, bracelet];
        for (int i = 0; i < told.Length; i++)
            _levels[i] = _confirmed[i] = Math.Clamp(told[i], 0, EquipmentSlotUpgradeCostConfig.MaxLevel);
        changed();
    }

    /// <summary>
    /// Sends a raise. Null when it has failed; the confirmed levels are then shown again and read anew, unless another
    /// raise is still under way.
    /// </summary>
    public async Task<T?> Raise<T>(Func<Task<T?>> raise)
        where T : class
    {
        T? raised = null;
        _raises++;
        try
        {
            raised = await raise();
            return raised;
        }
        finally
        {
            _raises--;
            if (raised is null)
                TakeBack();
        }
    }

    /// <summary>Called when another account begins to play.</summary>
    public void Forget()
    {
        Array.Clear(_levels);
        Array.Clear(_confirmed);
        _isKnown = false;
        _reading = null;
        _changes++;
    }

    void TakeBack()
    {
        // The server may have counted the raise, and only its answer was lost.
        _isKnown = false;
        if (_raises > 0)
            return;
        _confirmed.CopyTo(_levels, 0);
        _changes++;
        Read(forceRefresh: true).Watch("reading the slots");
        changed();
    }

    async Task Read(bool forceRefresh)
    {
        await Task.Yield();
        int before = _changes;
        EquipmentSlotLevelsDto? told = await GetEquipmentSlotLevelsAsync(forceRefresh);
        // A level that was raised meanwhile is newer than this answer.
        if (told is not null && before == _changes)
            Take(told.Earring, told.Necklace, told.Ring, told.Bracelet);
    }
}
