using Engine;
using OutGame.Backend;

/// <summary>
/// Shows all that the account owns, and follows each change. When a thing is used or thrown away here, only its cell
/// changes. Any other change fills the bag anew, once in a step at most.
/// </summary>
public sealed class CollectionUI : PopupUI
{
    const int LeastCells = 100;

    public required Rows slotContainer;
    public required Text titleText;
    public required SceneObject selectionPanel,
        hint;
    public required Text hintText;
    public required CollectionThing thing;
    public required Button useButton,
        destroyButton;

    /// <summary>Counts only above <see cref="LeastCells"/>.</summary>
    public int minSlotCount = LeastCells;

    readonly CollectionBag _bag = new();
    readonly CollectionHand _hand = new();

    /// <summary>Things that were used or thrown away here. Their cells are updated in the next step.</summary>
    readonly HashSet<ItemIDType> _touched = [];
    CollectionEntry? _selected;

    /// <summary>Whether the whole bag is filled anew in the next step.</summary>
    bool _isStale;
    bool _ignoresCounts;

    /// <summary>How many chocolates that expire the bag shows.</summary>
    int _timedCount;
    double _nextTimedCheck;

    static PopupCanvasManager Hub => PopupCanvasManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    static CollectionUI? Opened => Hub.FindPopup<CollectionUI>() is { IsActive: true } screen ? screen : null;

    public override Touchable? FirstForKeys => EquipmentSlotUI.FirstInReach(slotContainer);

    /// <summary>Describes the thing in the frame of the keys.</summary>
    public override void LookAt(Touchable element) => element.Object.GetInParents<CollectionSlotUI>()?.Choose();

    /// <summary>To be called after a change that raises no event.</summary>
    public static void RequestRefreshIfOpen()
    {
        if (Opened is { } screen)
            screen._isStale = true;
    }

    /// <summary>
    /// Keeps the screen from redrawing itself while a great many things are given. Ends when the screen closes, at the
    /// latest.
    /// </summary>
    public static void SetSuppressItemCountRefresh(bool suppress)
    {
        if (Opened is { } screen)
            screen._ignoresCounts = suppress;
    }

    public void Show()
    {
        if (IsOpen)
            return;
        Save.NewItems.Clear();
        Open();
    }

    protected override void Created()
    {
        base.Created();
        // Both buttons lie on the panel that is seen only while a thing is chosen.
        useButton.Authored += () => _hand.AskHowManyToUse(_selected!);
        destroyButton.Authored += () => _hand.AskHowManyToThrow(_selected!);
        _hand.ItemChanged += item => _touched.Add(item);
        _hand.BatchesChanged += MarkStale;
        _hand.UsingChanged += () =>
        {
            if (IsAlive)
                ShowSelection();
        };
        _hand.ThrownAway += () =>
        {
            if (IsActive)
                Choose(null);
        };
        slotContainer.Show<CollectionSlotUI, CollectionEntry?>(_bag.Places, (cell, entry) =>
            cell.Show(entry, entry?.IsSameAs(_selected) == true, Choose)
        );
    }

    protected override void Enabled()
    {
        base.Enabled();
        Game.Application.Resumed += AskForChocolates;
        TimedChocolateService.Changed += MarkStale;
        ItemManager.Instance.OnItemCountChanged += OnItemCountChanged;
        slotContainer.GoTo(0);
        Fill();
        Choose(_bag.Places.FirstOrDefault(static entry => entry is not null));
        AskForChocolates();
    }

    protected override void Disabled()
    {
        Game.Application.Resumed -= AskForChocolates;
        TimedChocolateService.Changed -= MarkStale;
        ItemManager.Instance.OnItemCountChanged -= OnItemCountChanged;
        _ignoresCounts = false;
        _selected = null;
        // Things that came while the player looked aren't new any more.
        Save.NewItems.Clear();
        base.Disabled();
    }

    protected override void Update()
    {
        if (Clock.IsRealOver(_nextTimedCheck))
        {
            _nextTimedCheck = Clock.RealTime + 1;
            // A chocolate may have expired, which raises no event.
            if (TimedChocolateService.Count != _timedCount)
                _isStale = true;
        }
        if (_isStale)
            Fill();
        else if (_touched.Count > 0)
            UpdateTouched();
    }

    static void AskForChocolates() => TimedChocolateService.RefreshAsync().Watch("reading the chocolates");

    // The bag.

    void MarkStale() => _isStale = true;

    void OnItemCountChanged(ItemIDType item, int count)
    {
        if (_ignoresCounts)
            return;
        if (_hand.IsBusy)
            _touched.Add(item);
        else
            _isStale = true;
    }

    void Fill()
    {
        _isStale = false;
        _touched.Clear();
        _timedCount = TimedChocolateService.Count;
        _bag.Fill(Math.Max(minSlotCount, LeastCells));
        ShowAll();
    }

    void UpdateTouched()
    {
        foreach (ItemIDType item in _touched)
            _bag.Update(item);
        _touched.Clear();
        ShowAll();
    }

    void ShowAll()
    {
        _selected = _bag.Find(_selected);
        slotContainer.Refresh();
        titleText.Show("UI_InvenCapacity_Name", _bag.Count);
        ShowSelection();
    }

    void Choose(CollectionEntry? entry)
    {
        _selected = entry;
        slotContainer.Refresh();
        ShowSelection();
    }

    void ShowSelection()
    {
        selectionPanel.IsOn = _selected is not null;
        hint.IsOn = _selected is null;
        hintText.Show(_bag.Count > 0 ? "bag.hint" : "bag.none");
        thing.Show(_selected);
        useButton.Object.IsOn = _selected is { } entry && ItemUses.Of(entry.Item) is not null;
        useButton.isPressable = !_hand.IsUsing;
    }
}
