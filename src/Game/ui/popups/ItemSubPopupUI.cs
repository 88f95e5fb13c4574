using System.Numerics;
using Engine;

/// <summary>
/// Says what a thing is and how many the player has, beside the cell that was tapped. There is nothing to do on it, so
/// any key closes it.
/// </summary>
public sealed class ItemSubPopupUI : PopupUI
{
    const float PreferredGap = 12,
        TailEdgePadding = 16,
        TailOverlap = 20,
        Margin = 24;

    public required Text itemNameText,
        ownedCountText,
        descriptionText,
        sourceText,
        useText;

    /// <summary>The icon, and the background in the colour of its rarity.</summary>
    public required Image itemIconImage,
        backgroundImage;

    /// <summary>By rarity.</summary>
    public required Picture[] rarityBackgroundSprites;
    public required Box tailRect;

    /// <summary>Enlarges everything but the dim in a wide window.</summary>
    public required WhenWide larger;

    Box? _source;
    Area _window;
    int _owned;

    /// <summary>Null for a text without an item.</summary>
    public Item? CurrentItem { get; private set; }

    public void Prepare(Item item, Box? source)
    {
        Show(item, source, item.itemIcon);
        Write(item.localizedName.Name, item.localizedDescription?.Name ?? "");
        ShowOwned(Owned(item));
        // Each pass counts points of its own, so there is no single number.
        if ((ItemIDType)item.itemID == ItemIDType.PassExp)
            ownedCountText.Object.IsOn = false;
        ShowSource((ItemIDType)item.itemID);
        ShowUse(item.use);
        PositionPopupNearSource();
    }

    /// <param name="displayName">What is read, or the key of a text; so is the description.</param>
    public void PrepareInfo(string displayName, string description, Picture? icon, Box? source, ItemUse? use = null)
    {
        Show(null, source, icon);
        Write(displayName, description);
        ShowSource(null);
        ShowUse(use);
        PositionPopupNearSource();
    }

    /// <summary>
    /// Closes the popup. A tap on another button also presses that one, since there is nothing to do in this popup.
    /// Only a card with things of its own, such as a letter with gifts, isn't pressed: nobody may lose it by closing.
    /// </summary>
    public override void TapBeside(Vector2 point)
    {
        canvasGroup.letsThrough = true;
        if (
            Game.Screens.Under(point)?.GetInParents<Button>() is not { } meant
            || meant.Object.Get<Box>() == _source
            || IsCard(meant)
        )
        {
            Close();
            return;
        }
        // Closed without an animation, since the other button may open it again.
        UIManager.Instance.DropPopup(this);
        meant.Press();
    }

    // Again, since the stack may have put the popup into another group.
    protected override void OnOpen() => PositionPopupNearSource();

    protected override void Shown() => Game.Of<Input>().KeyListener = CloseByKey;

    protected override void Dismissed()
    {
        Input input = Game.Of<Input>();
        if (input.KeyListener == CloseByKey)
            input.KeyListener = null;
    }

    protected override void Update()
    {
        // After a change of the window's size the cell lies elsewhere, and the popup might reach out of the window.
        if (_source is not null && Game.Screens.Window != _window)
            Close();
        if (CurrentItem is not { } item)
            return;
        int now = Owned(item);
        if (now != _owned)
            ShowOwned(now);
    }

    static bool IsCard(Button button)
    {
        List<Button> inside = [];
        button.Object.GetAllInChildren(inside);
        return inside.Count > 1;
    }

    void CloseByKey(Key key) => Close();

    static int Owned(Item item) =>
        item is StoneItem
            ? StoneManager.Instance.CountOwnedByItemId(item.itemID)
            : CollectionBag.Shown((ItemIDType)item.itemID);

    void Show(Item? item, Box? source, Picture? icon)
    {
        InitializeIfNeeded();
        CurrentItem = item;
        _source = source;
        itemIconImage.picture = icon;
        backgroundImage.Object.IsOn = icon is not null;
        backgroundImage.picture = rarityBackgroundSprites[(int)(item?.displayRarity ?? ItemRarity.Common)];
        ownedCountText.Object.IsOn = item is not null;
    }

    void Write(string name, string description)
    {
        itemNameText.Show(name);
        descriptionText.Show(description);
        descriptionText.Object.IsOn = description.Length > 0;
    }

    /// <summary>Says where the item comes from, if it has a text for that.</summary>
    void ShowSource(ItemIDType? item)
    {
        string from =
            item is { } known && HeroRecords.HeroOf(known) is not null ? "item-from.heroes" : $"item-from.{item}";
        sourceText.Object.IsOn = Game.Of<Texts>().Find(from) is not null;
        if (sourceText.Object.IsOn)
            sourceText.Show(from);
    }

    void ShowUse(ItemUse? use)
    {
        if (use is not null)
            useText.WriteBy(() => use.Written);
        useText.Object.IsOn = use is not null;
    }

    void ShowOwned(int count)
    {
        _owned = count;
        ownedCountText.Show("UI_CurrentlyOwn_Name", count);
    }

    /// <summary>
    /// Lays the popup where there is room for it, with its tail at the cell and never over it: above, below, or at a
    /// side of a cell that is nearly as high as the screen.
    /// </summary>
    void PositionPopupNearSource()
    {
        Box body = contentRoot,
            around = larger.Object.Need<Box>();
        _window = Game.Screens.Window;
        tailRect.Object.IsOn = _source is not null;
        body.Shift = Vector2.Zero;
        if (_source is null)
            return;
        larger.Follow();
        body.LayoutNow();
        // Measured in the popup's own units, which are larger in a wide window.
        Matrix3x2.Invert(around.Object.ToWorld, out Matrix3x2 back);
        Area cell = _source.AreaOnCanvas.Moved(back),
            room = larger.IsWideNow ? Game.Screens.Window.Moved(back) : around.Area;
        Vector2 half = body.Size / 2,
            away = half + new Vector2(PreferredGap + tailRect.size.Y - TailOverlap);
        (Vector2 way, float tailDegrees) = FindPlace(cell, room, away + half) switch
        {
            PopupPlacement.Above => (new Vector2(0, 1), 0),
            PopupPlacement.Below => (new Vector2(0, -1), 180),
            PopupPlacement.Right => (new Vector2(1, 0), -90),
            _ => (new Vector2(-1, 0), 90),
        };
        Vector2 middle = cell.Middle + way * (cell.Size / 2 + away),
            least = room.Least + half,
            most = room.Most - half;
        middle = new(Inside(middle.X, least.X + Margin, most.X - Margin), Inside(middle.Y, least.Y, most.Y));
        body.Shift = middle - around.Area.Middle;
        PutTail(way, cell.Middle - middle, half);
        tailRect.Object.LocalAngle = tailDegrees;
    }

    /// <summary>The first side of the cell that has room for the popup.</summary>
    static PopupPlacement FindPlace(Area cell, Area room, Vector2 needed) =>
        cell.Most.Y + needed.Y <= room.Most.Y ? PopupPlacement.Above
        : cell.Least.Y - needed.Y >= room.Least.Y ? PopupPlacement.Below
        : cell.Most.X + needed.X <= room.Most.X ? PopupPlacement.Right
        : cell.Least.X - needed.X >= room.Least.X ? PopupPlacement.Left
        : PopupPlacement.Above;

    /// <param name="aside">From the middle of the popup to the cell, which the tail points at.</param>
    void PutTail(Vector2 way, Vector2 aside, Vector2 half)
    {
        Vector2 reach = half - new Vector2(tailRect.size.X / 2 + TailEdgePadding),
            across = new(Math.Abs(way.Y), Math.Abs(way.X));
        tailRect.at = new(
            new Vector2(0.5f) - way / 2,
            way * TailOverlap
                + across * new Vector2(Inside(aside.X, -reach.X, reach.X), Inside(aside.Y, -reach.Y, reach.Y))
        );
    }

    static float Inside(float value, float least, float most) => Math.Clamp(value, least, Math.Max(least, most));

    enum PopupPlacement
    {
        Above = 1,
        Below = 2,
        Right = 3,
        Left = 4,
    }
}
