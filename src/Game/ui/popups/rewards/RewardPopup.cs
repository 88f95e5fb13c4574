using System.Numerics;
using Engine;

/// <summary>
/// Shows what the player has just received. The popup grows with the number of rows, and scrolls only if there are very
/// many. A tap on a thing explains it.
/// </summary>
public sealed class RewardPopup : PopupUI, IEnlarges
{
    const int MaxColumnsPerRow = 6,
        ColumnsInTall = 4,
        MostRows = 4;

    /// <summary>The things appear one after the other; the more there are, the quicker.</summary>
    const float FirstSeconds = 0.12f,
        NextSeconds = 0.05f,
        LongestSeconds = 0.5f,
        GrowSeconds = 0.22f;

    /// <summary>The popup is larger than others, but its button below the panel must stay on the screen.</summary>
    const float LargestScale = 1.32f,
        LargestInWide = 1.9f,
        HalfRoom = 860,
        BelowPanel = 140,
        WideRoom = 960;

    public required Button confirmButton;
    public required Box itemsParent;

    /// <summary>The window through which a long list is seen.</summary>
    public required ScrollView view;

    /// <summary>Holds the panel.</summary>
    public required Box large;

    /// <summary>Explains a single thing. For several it says that a tap explains each.</summary>
    public required Text about;

    /// <summary>The cell that all others are copies of.</summary>
    public required Template slot;

    readonly List<RewardCard> _slots = [];
    IReadOnlyList<RewardItemData> _rewards = [];
    Vector2? _leastPanel;
    int _mostColumns;

    /// <summary>The scale of everything but the dim.</summary>
    public float Scale =>
        Math.Min(IsWide ? LargestInWide : LargestScale, HalfRoom / (contentRoot.size.Y / 2 + BelowPanel));

    bool IsWide => WhenWide.IsWide(Game.Screens, WideRoom);

    /// <summary>Shows one cell for each entry, in the given order.</summary>
    public void SetupRewards(IReadOnlyList<RewardItemData> rewards)
    {
        InitializeIfNeeded();
        _rewards = rewards;
        while (_slots.Count < rewards.Count)
            Add(slot.Copy(itemsParent.Object));
        for (int i = 0; i < _slots.Count; i++)
        {
            _slots[i].Object.IsOn = i < rewards.Count;
            if (i >= rewards.Count)
                continue;
            int place = i;
            _slots[i].Show(Find(rewards[i].itemType), rewards[i].amount, () => Tell(place));
        }
        Explain();
        _mostColumns = 0;
        Fit();
    }

    public void SetupReward(ItemIDType itemType, int amount) => SetupRewards([new(itemType, amount)]);

    public void OnConfirmClicked() => Close();

    protected override void Shown()
    {
        float next = Math.Min(NextSeconds, LongestSeconds / _rewards.Count);
        for (int i = 0; i < _rewards.Count; i++)
        {
            SceneObject thing = _slots[i].Object;
            Game.Tweens.Kill(thing);
            thing.LocalScale = Vector2.Zero;
            thing.ScaleTo(1, GrowSeconds).With(Ease.OutBack).After(FirstSeconds + next * i).InRealTime();
        }
    }

    protected override void LateUpdate() => Fit();

    protected override void Created()
    {
        base.Created();
        confirmButton.Authored += OnConfirmClicked;
    }

    static Item? Find(ItemIDType item) => DataManager.Instance.ItemDB.GetItemByID((int)item);

    void Explain()
    {
        Item[] things = [.. _rewards.Select(static reward => Find(reward.itemType)).OfType<Item>()];
        List<Item> told = RewardUses.TakeUntold(things, most: 1);
        if (told.Count > 0)
            about.WriteBy(() => RewardUses.Write(told, hasSigns: _rewards.Count > 1));
        else if (_rewards.Count == 1 && things is [{ localizedDescription: { } use }])
            about.Show(use.Name);
        else
            about.Show("popup.rewards.about");
    }

    void Fit()
    {
        Arrange(IsWide ? MaxColumnsPerRow : ColumnsInTall);
        large.Object.LocalScale = new(Scale);
    }

    /// <summary>Lays the cells out in columns, if the list or the shape of the window has changed.</summary>
    void Arrange(int mostColumns)
    {
        if (_mostColumns == mostColumns)
            return;
        _mostColumns = mostColumns;
        GridLayout grid = itemsParent.Object.Need<GridLayout>();
        Vector2 step = grid.cell + grid.spacing,
            least = _leastPanel ??= contentRoot.size;
        grid.columns = Math.Clamp(_rewards.Count, 1, mostColumns);
        int rows = Math.Max(1, (_rewards.Count + mostColumns - 1) / mostColumns);
        contentRoot.size =
            least + step * new Vector2(Math.Max(0, grid.columns - ColumnsInTall), Math.Min(rows, MostRows) - 1);
        Edges around = view.Object.Need<Box>().fill;
        itemsParent.size.Y = Math.Max(contentRoot.size.Y - around.Top - around.Bottom, rows * step.Y - grid.spacing.Y);
        // Without a mask, cells may swell over the edge when they appear. Only a list that scrolls needs one.
        view.Object.Need<Mask>().IsOn = rows > MostRows;
        view.MoveTo(Vector2.Zero);
    }

    void Add(SceneObject made)
    {
        int place = _slots.Count;
        _slots.Add(made.Need<RewardCard>());
        made.Add(new Button()).Authored += () => Tell(place);
    }

    void Tell(int place) =>
        PopupCanvasManager.Instance.OpenItemSubPopup(Find(_rewards[place].itemType), _slots[place].Object.Get<Box>());

    public readonly record struct RewardItemData(ItemIDType itemType, int amount);
}
