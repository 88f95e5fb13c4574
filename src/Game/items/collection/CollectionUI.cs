using Engine;
using OutGame.Backend;

/// <summary>
/// All that the account owns. It follows each change: of what is used or thrown away here only the cells change,
/// anything else fills it anew, once in a step at most.
/// </summary>
public sealed class CollectionUI : PopupUI
{
    const int DefaultMinSlotCount = 100;
    const float SlowSeconds = 0.35f,
        MessageSeconds = 2;
    const string Failed = "UI_PurchaseFailed_Info";

    public required Rows slotContainer;
    public required Text titleText;
    public required SceneObject selectionPanel,
        hint;
    public required Text hintText;
    public required CollectionThing thing;
    public required Button useButton,
        destroyButton;
    public int minSlotCount = DefaultMinSlotCount;

    readonly CollectionBag _bag = new();
    readonly HashSet<ItemIDType> _touched = [];
    CollectionEntry? _selected;
    bool _isStale,
        _isUsing,
        _ignoresCounts;
    int _changing,
        _timedCount;
    double _nextTimedCheck;

    static PopupCanvasManager Hub => PopupCanvasManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>For those who have changed what lies in it without a word.</summary>
    public static void RequestRefreshIfOpen()
    {
        if (Opened is { } screen)
            screen._isStale = true;
    }

    /// <summary>While a great many things are given. Forgotten when the screen closes.</summary>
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
        useButton.Authored += AskHowManyToUse;
        destroyButton.Authored += AskHowManyToThrow;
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
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        purse.OnGoldenKeyChanged += OnKeysChanged;
        purse.OnDimensionKeyChanged += OnKeysChanged;
        purse.OnRootKeyChanged += OnKeysChanged;
        _selected = null;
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
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        purse.OnGoldenKeyChanged -= OnKeysChanged;
        purse.OnDimensionKeyChanged -= OnKeysChanged;
        purse.OnRootKeyChanged -= OnKeysChanged;
        (_ignoresCounts, _selected) = (false, null);
        _touched.Clear();
        // What came while he looked isn't new any more.
        Save.NewItems.Clear();
        base.Disabled();
    }

    protected override void Update()
    {
        if (Clock.IsRealOver(_nextTimedCheck))
        {
            _nextTimedCheck = Clock.RealTime + 1;
            // One may have expired, which nobody tells.
            if (TimedChocolateService.Count != _timedCount)
                _isStale = true;
        }
        if (_isStale)
            Fill();
        else if (_touched.Count > 0)
            UpdateTouched();
    }

    static CollectionUI? Opened => Hub.FindPopup<CollectionUI>() is { IsActive: true } screen ? screen : null;

    static void AskForChocolates() => TimedChocolateService.RefreshAsync().Watch("reading the chocolates");

    // What lies in it.

    void MarkStale() => _isStale = true;

    void OnKeysChanged(int count) => _isStale |= _changing == 0 && !_ignoresCounts;

    void OnItemCountChanged(ItemIDType item, int count)
    {
        if (_ignoresCounts)
            return;
        if (_changing > 0)
            _touched.Add(item);
        else
            _isStale = true;
    }

    void Fill()
    {
        _isStale = false;
        _touched.Clear();
        _timedCount = TimedChocolateService.Count;
        _bag.Fill(Math.Max(minSlotCount, DefaultMinSlotCount));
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
        titleText.Show("UI_InvenCapacity_Name", _bag.Count, _bag.Places.Count);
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
        (selectionPanel.IsOn, hint.IsOn) = (_selected is not null, _selected is null);
        hintText.Show(_bag.Count > 0 ? "bag.hint" : "bag.none");
        thing.Show(_selected);
        useButton.Object.IsOn = _selected is { } entry && ItemUses.CanUse(entry.Item);
        useButton.isPressable = !_isUsing;
    }

    // What is done with it.

    void AskHowManyToUse()
    {
        if (_selected is not { } entry || _isUsing)
            return;
        if (entry.TimedBatchId is { } batch)
        {
            if (CountOf(batch) is > 0 and var some)
                Hub.OpenItemUsePopup(
                    entry.Item,
                    some,
                    count => UseBatch(batch, count, isThrownAway: false),
                    liveMaxProvider: () => CountOf(batch)
                );
            return;
        }
        (int most, int step) = ItemUses.MostOf(entry.Id);
        if (most > 0)
            Hub.OpenItemUsePopup(
                entry.Item,
                most,
                count => Use(entry.Id, count),
                step,
                () => ItemUses.MostOf(entry.Id).Most
            );
        else
            Hub.ShowSystemMessageType2(Game.Of<Texts>().Format("bag.too_few", step), MessageSeconds);
    }

    void AskHowManyToThrow()
    {
        if (_selected is not { } entry)
            return;
        if (entry.TimedBatchId is { } batch)
        {
            if (CountOf(batch) is > 0 and var some)
                Hub.OpenDestroyItemPopup(entry.Item, some, count => UseBatch(batch, count, isThrownAway: true));
        }
        else if (ItemManager.Instance.GetItemCount(entry.Id) is > 0 and var most)
            Hub.OpenDestroyItemPopup(entry.Item, most, count => Throw(entry.Id, count).Watch("throwing away"));
    }

    async Task Throw(ItemIDType item, int count)
    {
        if (await Change(item, () => ThrownItems.Throw(item, count)) && IsActive)
            Choose(null);
    }

    static int CountOf(string batch) => TimedChocolateService.Find(batch)?.count ?? 0;

    void Use(ItemIDType item, int count) =>
        UseOnce(() => Change(item, () => ItemUses.Use(item, count), showsWheel: !ItemUses.IsAtOnce(item)));

    void UseBatch(string batch, int count, bool isThrownAway) =>
        UseOnce(async () =>
        {
            await Change(null, () => TimedChocolateService.UseAsync(count, batch, isThrownAway));
            await TimedChocolateService.RefreshAsync();
            _isStale = true;
        });

    /// <summary>Whatever else is confirmed meanwhile is ignored.</summary>
    void UseOnce(Func<Task> use)
    {
        if (!_isUsing)
            Run().Watch("using a thing");

        async Task Run()
        {
            _isUsing = true;
            ShowSelection();
            try
            {
                await use();
            }
            finally
            {
                _isUsing = false;
                if (IsAlive)
                    ShowSelection();
            }
        }
    }

    /// <summary>Whatever becomes of it, he is told.</summary>
    async Task<bool> Change(ItemIDType? item, Func<Task<bool>> change, bool showsWheel = true)
    {
        bool isDone = false;
        _changing++;
        using (new SlowWait(SlowSeconds, showsWheel))
            try
            {
                isDone = await change();
            }
            catch (Exception problem) when (problem is not OperationCanceledException)
            {
                Log.Error($"[CollectionUI] {item} can't be changed", problem);
            }
            finally
            {
                _changing--;
            }
        if (!isDone)
            Hub.ShowSystemMessage(Failed, MessageSeconds);
        else if (item is { } changed)
            _touched.Add(changed);
        return isDone;
    }
}
