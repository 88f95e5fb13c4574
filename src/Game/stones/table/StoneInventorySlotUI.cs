using Engine;

/// <summary>
/// The cell of a stone, in the tray or as a socket. Cells are used again for others, so each setup sets all that is
/// seen.
/// </summary>
public sealed class StoneInventorySlotUI : Component
{
    const float PopScale = 1.25f,
        PopSeconds = 0.15f;

    public required Button button;

    /// <summary>Frame and icon, which move together.</summary>
    public required Box thing;
    public required Image rarityImage,
        iconImage;
    public required SceneObject highlightObject,
        lockObject,
        protectObject,
        pinObject,
        well;

    /// <summary>By rarity, from common on.</summary>
    public required Picture[] raritySprites;

    /// <summary>For a cell in a socket, which has a well of its own.</summary>
    public bool isBare;

    Action? _tapped;

    public StoneInstance? Stone { get; private set; }

    // For others to read: a tapped cell says by itself which one it is.

    /// <summary>-1 for a cell of the tray.</summary>
    public int EquipSlotIndex { get; private set; } = -1;
    public bool IsLocked { get; private set; }

    public void Setup(StoneInstance stone, Action<StoneInstance> onClick) =>
        Show(stone, -1, isLocked: false, () => onClick(stone));

    /// <summary>A closed socket can be tapped too, and shows no stone.</summary>
    public void SetupEquipSlot(int slotIndex, StoneInstance? stone, bool unlocked, Action<int> onClick) =>
        Show(unlocked ? stone : null, slotIndex, !unlocked, () => onClick(slotIndex));

    public void SetEmpty(Action onEmptyClick)
    {
        Show(null, -1, isLocked: false, onEmptyClick);
        SetHighlight(false);
    }

    public void SetHighlight(bool highlight) => highlightObject.IsOn = highlight;

    public void SetNewItemPinVisible(bool visible) => pinObject.IsOn = visible;

    /// <summary>Shows the stone only when its flying picture has arrived.</summary>
    public void Land(float afterSeconds)
    {
        Rest();
        thing.Object.LocalScale = default;
        Game.Tweens.Run(thing, PopSeconds, part =>
            {
                thing.Object.LocalScale = new(float.Lerp(PopScale, 1, part));
                rarityImage.flash = iconImage.flash = 1 - part;
            })
            .With(Ease.Linear)
            .After(afterSeconds);
    }

    protected override void Created()
    {
        button.Clicked += () => _tapped?.Invoke();
        well.IsOn = !isBare;
    }

    protected override void Disabled() => Rest();

    void Show(StoneInstance? stone, int slot, bool isLocked, Action tapped)
    {
        // Events redraw cells in the middle of their motion. Marks stay until the caller changes them, since switching
        // them off and on again costs most of a redraw.
        if (stone?.InstanceID != Stone?.InstanceID)
        {
            Rest();
            pinObject.IsOn = highlightObject.IsOn = false;
        }
        Stone = stone;
        EquipSlotIndex = slot;
        IsLocked = isLocked;
        _tapped = tapped;
        thing.Object.IsOn = stone is not null;
        if (stone is not null)
        {
            rarityImage.picture = raritySprites[(int)stone.CurrentRarity];
            iconImage.picture = stone.Data.itemIcon;
        }
        protectObject.IsOn = stone is { IsProtected: true };
        lockObject.IsOn = isLocked;
    }

    void Rest()
    {
        Game.Tweens.Kill(thing);
        thing.Object.LocalScale = new(1);
        rarityImage.flash = iconImage.flash = 0;
    }
}
