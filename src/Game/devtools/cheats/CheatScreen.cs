using System.Numerics;
using Engine;

/// <summary>
/// The window of the developer panel: the list of pages on the left, the chosen page on the right. A phone shows only
/// one of them at a time.
/// </summary>
public sealed class CheatScreen : Component
{
    const float TwoPaneMinAspect = 1.15f,
        LeftPaneWidthRatio = 0.34f,
        BetweenPanes = 14;
    const double WritingsPerSecond = 4;

    /// <summary>Of the safe area, so that the game can be seen around it.</summary>
    static readonly Vector2 _share = new(0.96f, 0.94f),
        _leastSize = new(900, 1080);

    public required Box frame;
    public required CheatPanel list,
        page;
    public required Text heading,
        status;
    public required Button back,
        close,
        account,
        capture;

    CheatPage? _shown;
    Vector2 _window;
    double _writtenAt;
    bool _isNarrow,
        _showsContent;

    static CheatManager Manager => CheatManager.Instance;
    Area SafeArea => Game.Screens.Window.Shrink(Game.Screens.SafeArea);

    public CheatCategory Category { get; private set; }

    /// <summary>Shows a page, with fresh lists.</summary>
    public void Choose(CheatCategory category)
    {
        CheatPage chosen = Manager.PageOf(category);
        _showsContent = true;
        Category = category;
        _shown?.Leave();
        chosen.Load();
        _shown = chosen;
        Arrange();
        list.ScrollToChosen();
    }

    public void ShowList()
    {
        if (_isNarrow)
            _shown?.Leave();
        _showsContent = false;
        Arrange();
    }

    /// <summary>All keys come here while the panel is open and no field is being written in.</summary>
    public void Hear(Key key)
    {
        if (key == Key.Escape)
            GoBack();
        else if (key == CheatKeys.Stones)
            CheatKeys.OpenStones();
        else if (CategoryEntry.All.FirstOrDefault(entry => entry.Key == key) is { } entry)
            Choose(entry.Category);
        else if (page.IsActive)
            _shown?.Press(key);
    }

    protected override void Created()
    {
        back.Clicked += ShowList;
        close.Clicked += Close;
        // Names and messages of the server may contain marks, which are to be read here.
        status.isPlain = true;
        capture.Clicked += () => Manager.Capture?.RequestCaptureUiHide();
        account.Clicked += () => Choose(CheatCategory.Account);
    }

    protected override void Disabled() => _shown?.Leave();

    protected override void Update()
    {
        if (Clock.IsRealOver(_writtenAt + 1 / WritingsPerSecond))
            Write();
    }

    protected override void LateUpdate()
    {
        if (SafeArea.Size != _window)
            Arrange();
    }

    static void Close() => Manager.SetActivePanel(CheatPanelKind.None);

    void GoBack()
    {
        if (_isNarrow && _showsContent)
            ShowList();
        else
            Close();
    }

    void Arrange()
    {
        Area safe = SafeArea;
        _window = safe.Size;
        _isNarrow = safe.Size.X < TwoPaneMinAspect * safe.Size.Y;
        float scale = MathF.Min(safe.Size.X / _leastSize.X, safe.Size.Y / _leastSize.Y);
        frame.at = new(Vector2.Zero, safe.Middle);
        frame.size = safe.Size * _share / scale;
        frame.Object.LocalScale = new(scale);
        float width = _isNarrow ? frame.size.X : frame.size.X * LeftPaneWidthRatio;
        list.Object.Need<Box>().size.X = width;
        page.Object.Need<Box>().size.X = _isNarrow ? width : frame.size.X - width - BetweenPanes;
        list.Object.IsOn = !_isNarrow || !_showsContent;
        page.Object.IsOn = !_isNarrow || _showsContent;
        back.Object.IsOn = _isNarrow && _showsContent;
        heading.Show(back.Object.IsOn ? CategoryEntry.Of(Category).Label : "cheat.title");
        Write();
    }

    void Write()
    {
        _writtenAt = Clock.RealTime;
        if (list.IsActive)
            list.Show(WriteList);
        if (page.IsActive && _shown is { } shown)
            page.Show(shown.Write);
        // How to bring hidden screens back has to be read before they are hidden.
        if (Manager.Status.Length > 0)
            status.Value = Manager.Status;
        else
            status.Show("cheat.capture.back");
    }

    void WriteList(CheatPanel panel)
    {
        CheatCategoryGroup? group = null;
        foreach (CategoryEntry entry in CategoryEntry.All)
        {
            if (group != entry.Group)
                panel.Group(CategoryEntry.LabelOf(entry.Group));
            group = entry.Group;
            if (panel.Choice(entry.Label, entry.Category == Category, entry.Key == Key.None ? null : $"{entry.Key}"))
                Choose(entry.Category);
        }
    }
}
