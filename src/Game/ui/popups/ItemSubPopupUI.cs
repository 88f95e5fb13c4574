using System.Numerics;
using Engine;
using OutGame.Backend;

/// <summary>Says what a thing is and how many the player has, beside the cell that was tapped.</summary>
public sealed class ItemSubPopupUI : PopupUI
{
    const float PreferredGap = 12, TailEdgePadding = 16, TailOverlap = 20, Margin = 24;

    public required Text itemNameText, ownedCountText, descriptionText;
    public required Image itemIconImage;
    public required Box tailRect;

    Box? _source;
    int _owned;

    /// <summary>Null for a text without an item.</summary>
    public Item? CurrentItem { get; private set; }

    public void Prepare(Item item, Box? source)
    {
        Show(item, source, item.itemIcon);
        itemNameText.Show(item.localizedName.Name);
        if (item.localizedDescription is { } about) descriptionText.Show(about.Name);
        descriptionText.Object.IsOn = item.localizedDescription is not null;
        ShowOwned(Owned(item));
        PositionPopupNearSource();
    }

    /// <param name="displayName">What is read, or the key of a text; so is the description.</param>
    public void PrepareInfo(string displayName, string description, Picture? icon, Box? source)
    {
        Show(null, source, icon);
        itemNameText.Show(displayName);
        descriptionText.Show(description);
        descriptionText.Object.IsOn = description.Length > 0;
        PositionPopupNearSource();
    }

    protected override void OnOpen() => PositionPopupNearSource();

    protected override void Update()
    {
        if (CurrentItem is { } item && Owned(item) is var now && now != _owned) ShowOwned(now);
    }

    static int Owned(Item item) => (ItemIDType)item.itemID switch
    {
        ItemIDType.TimedChocolate => TimedChocolateService.Count,
        // With those that are still on their way, as the purse shows them.
        ItemIDType.StarGem => RewardSettlement.GetDisplayStarGem(),
        _ when item is StoneItem => StoneManager.InstanceOrNone?.CountOwnedByItemId(item.itemID) ?? 0,
        var plain => ItemManager.CountOwned(plain),
    };

    void Show(Item? item, Box? source, Picture? icon)
    {
        InitializeIfNeeded();
        (CurrentItem, _source) = (item, source);
        (itemIconImage.picture, itemIconImage.Object.IsOn) = (icon, icon is not null);
        ownedCountText.Object.IsOn = item is not null;
    }

    void ShowOwned(int count)
    {
        _owned = count;
        ownedCountText.Show("UI_CurrentlyOwn_Name", count);
    }

    /// <summary>Above the cell, or below it when there is no room, with its tail at the cell.</summary>
    void PositionPopupNearSource()
    {
        if (contentRoot is not { } body || body.Object.Parent?.Get<Box>() is not { } around) return;
        tailRect.Object.IsOn = _source is not null;
        body.Shift = Vector2.Zero;
        if (_source is null) return;
        body.LayoutNow();
        Area cell = _source.AreaOnCanvas, room = around.AreaOnCanvas;
        float away = PreferredGap + tailRect.size.Y - TailOverlap + body.Size.Y / 2, side = body.Size.X / 2 + Margin;
        bool isAbove = cell.Most.Y + away + body.Size.Y / 2 <= room.Most.Y;
        Vector2 middle = new(Math.Clamp(cell.Middle.X, room.Least.X + side, Math.Max(room.Least.X + side, room.Most.X - side)), isAbove ? cell.Most.Y + away : cell.Least.Y - away);
        body.Shift = middle - room.Middle;
        float reach = body.Size.X / 2 - tailRect.size.X / 2 - TailEdgePadding;
        tailRect.at = new(new(0.5f, isAbove ? 0 : 1), new(Math.Clamp(cell.Middle.X - middle.X, -reach, reach), isAbove ? TailOverlap : -TailOverlap));
        tailRect.Object.LocalScale = new(1, isAbove ? 1 : -1);
    }
}
