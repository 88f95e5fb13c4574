using Engine;
using static EquipmentService;

/// <summary>
/// The levels of the slots, as the server counts them. A raise shows at once, on top of them, until the server has
/// answered.
/// </summary>
public sealed class EquipmentSlots(Action changed)
{
    static readonly IReadOnlyList<EquipmentType> _all = Enum.GetValues<EquipmentType>();

    /// <summary>The raised levels that the server hasn't confirmed yet.</summary>
    readonly Dictionary<EquipmentType, int> _raised = [];

    /// <summary>How many raises wait for the server.</summary>
    int _waiting;

    /// <summary>
    /// Null until the server has told them in this game. Meanwhile those of the save count, or without a line the hero
    /// would be weaker than he is.
    /// </summary>
    EquipmentSlotLevelsFb? _told;

    public int this[EquipmentType slot] =>
        Math.Clamp(
            _raised.TryGetValue(slot, out int raised) ? raised : Confirmed[slot],
            0,
            EquipmentSlotUpgradeCostConfig.MaxLevel
        );

    public int Lowest => _all.Min(slot => this[slot]);

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    EquipmentSlotLevelsFb Confirmed => _told ?? Save.Server.equipmentSlotLevels;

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

    /// <summary>Asks the server for the levels, unless it has told them.</summary>
    public Task Ensure() => _told is null ? GetEquipmentSlotLevelsAsync(forceRefresh: false) : Task.CompletedTask;

    /// <summary>Shows a raise that the server hasn't confirmed yet.</summary>
    public void Show(EquipmentType slot, int level) => Change(() => _raised[slot] = level);

    /// <summary>Lets the server raise a slot. Null when it has failed.</summary>
    public async Task<UpgradeEquipmentSlotResultDto?> Raise(EquipmentType slot, int delta)
    {
        int before = Confirmed[slot];
        UpgradeEquipmentSlotResultDto? raised = null;
        _waiting++;
        try
        {
            raised = await UpgradeEquipmentSlotAsync($"{slot}", delta);
            // The server has only repeated its lost answer to an earlier raise, so this one still has to be sent.
            if (raised is not null && Confirmed[slot] == before)
                raised = await UpgradeEquipmentSlotAsync($"{slot}", delta);
            return raised;
        }
        finally
        {
            _waiting--;
            // A level doesn't say which raises have led to it. So all wait for the last one, and then only the server's
            // levels count.
            if (_waiting == 0)
                Change(_raised.Clear);
            // The server may have counted the raise, and only its answer was lost.
            if (raised is null)
            {
                _told = null;
                GetEquipmentSlotLevelsAsync(forceRefresh: true).Watch("reading the slots");
            }
        }
    }

    /// <summary>Called whenever the server tells the levels, whatever it was asked.</summary>
    public void Take(EquipmentSlotLevelsFb told)
    {
        Change(() => _told = told);
        if (_all.All(slot => told[slot] == Save.Server.equipmentSlotLevels[slot]))
            return;
        Save.Server.equipmentSlotLevels = told;
        Save.SaveAccountSoon();
    }

    /// <summary>Called when another account begins to play.</summary>
    public void Forget()
    {
        _raised.Clear();
        _told = null;
    }

    void Change(Action change)
    {
        int[] before = [.. _all.Select(slot => this[slot])];
        change();
        if (!_all.Select(slot => this[slot]).SequenceEqual(before))
            changed();
    }
}
