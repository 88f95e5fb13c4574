using Engine;

/// <summary>
/// Lets the player choose which rarities stand out in the bag, and what comes first. The bag changes once he applies
/// the choice.
/// </summary>
public sealed class EquipmentInventoryFilter : Component
{
    public required Button closeButton,
        applyButton,
        resetButton,
        rarityOrderButton,
        latestOrderButton;

    /// <summary>From common to mythic.</summary>
    public required Button[] rarityButtons;

    /// <summary>The colour of chosen buttons.</summary>
    public Color chosen = new(0.45f, 0.85f, 0.72f);

    readonly Dictionary<string, int> _acquisitionOrder = [];

    // A bit for each rarity that stands out; 0 for all of them. The drafts aren't applied yet.
    int _rarityMask,
        _draftRarityMask;
    bool _latestFirst,
        _draftLatestFirst;

    /// <summary>Raised when a choice was applied.</summary>
    public event Action? Changed;

    public bool IsApplied => _rarityMask != 0 || _latestFirst;

    /// <summary>Called once by <see cref="BagFilters"/>, since the panel itself is off at first.</summary>
    public void Initialize()
    {
        closeButton.Authored += Close;
        applyButton.Authored += Apply;
        resetButton.Authored += () => Choose(0, latestFirst: false);
        rarityOrderButton.Authored += () => Choose(_draftRarityMask, latestFirst: false);
        latestOrderButton.Authored += () => Choose(_draftRarityMask, latestFirst: true);
        for (int i = 0; i < rarityButtons.Length; i++)
        {
            int bit = 1 << i;
            rarityButtons[i].Authored += () => Choose(_draftRarityMask ^ bit, _draftLatestFirst);
        }
    }

    public void Open()
    {
        Choose(_rarityMask, _latestFirst);
        Object.IsOn = true;
    }

    public void Close() => Object.IsOn = false;

    /// <summary>Switches the filter off.</summary>
    public void ResetApplied()
    {
        _rarityMask = 0;
        _latestFirst = false;
        Close();
    }

    public bool Matches(EquipmentInstance? piece) =>
        piece is not null && (_rarityMask == 0 || (_rarityMask & (1 << (int)piece.CurrentRarity)) != 0);

    /// <param name="inventory">All pieces in the order in which they came.</param>
    public void PrepareOrder(IReadOnlyList<EquipmentInstance> inventory)
    {
        _acquisitionOrder.Clear();
        for (int i = 0; i < inventory.Count; i++)
            _acquisitionOrder[inventory[i].InstanceID] = i;
    }

    /// <summary>Puts the newest piece first. Always 0 unless the player has chosen that order.</summary>
    public int CompareOrder(EquipmentInstance a, EquipmentInstance b) =>
        _latestFirst
            ? _acquisitionOrder
                .GetValueOrDefault(b.InstanceID)
                .CompareTo(_acquisitionOrder.GetValueOrDefault(a.InstanceID))
            : 0;

    void Apply()
    {
        _rarityMask = _draftRarityMask;
        _latestFirst = _draftLatestFirst;
        Close();
        Changed?.Invoke();
    }

    void Choose(int rarityMask, bool latestFirst)
    {
        _draftRarityMask = rarityMask;
        _draftLatestFirst = latestFirst;
        Mark(rarityOrderButton, !latestFirst);
        Mark(latestOrderButton, latestFirst);
        for (int i = 0; i < rarityButtons.Length; i++)
            Mark(rarityButtons[i], (rarityMask & (1 << i)) != 0);
    }

    void Mark(Button button, bool isChosen)
    {
        button.Object.Need<Image>().tint = isChosen ? chosen : Color.White;
        button.Object.Find("mark")!.IsOn = isChosen; // Each of these buttons has one.
    }
}
