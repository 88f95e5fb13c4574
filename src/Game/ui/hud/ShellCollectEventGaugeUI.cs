using Engine;
using OutGame.Auth;

/// <summary>
/// How many of an event's coins the player has found today, and how many there are at most. Events take turns.
/// </summary>
public sealed class ShellCollectEventGaugeUI : Component
{
    const string Shells = "legacy:shell";
    const float LookSeconds = 0.2f;

    public required Slider progressSlider;
    public required Text progressText;
    public required Image currencyIcon;
    public required Picture shellIcon;
    public required Item shell;
    public float eventRotationSeconds = 8,
        eventTransitionSeconds = 0.4f;

    readonly List<GenericEventRuntime.MonsterDropProgress> _events = [];
    readonly List<string> _keys = [];
    readonly EventMonsterDropGaugeRotation _rotation = new();
    Group _group = null!; // Made when it is created.

    /// <summary>What the gauge shows, and what it will show when it has faded from one event to the next.</summary>
    Progress _shown,
        _wanted;
    double _nextLook;

    /// <summary>When the change to another event began; null while there is none.</summary>
    double? _changesSince;

    /// <summary>True in the camp and in the tutorial.</summary>
    static bool IsWithoutEvents =>
        GameManager.Instance.CurrentState is GameManager.GameState.Camp or GameManager.GameState.Tutorial;

    /// <summary>Enemies of the hidden mine drop nothing for events.</summary>
    static bool IsInMine => SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.StoneDaily;

    /// <summary>Shows what the game knows already, without asking the server.</summary>
    public void RefreshFromCache()
    {
        _keys.Clear();
        ShellCollectEventService.StatusSnapshot? shells = ShellCollectEventService.Instance.CachedStatus;
        if (!IsWithoutEvents && !IsInMine)
        {
            GenericEventRuntime.GetMonsterDropProgress(_events);
            foreach (GenericEventRuntime.MonsterDropProgress one in _events)
                _keys.Add(one.eventId);
            if (shells is { FromServer: true, EventActive: true, DailyDropCap: > 0 })
                _keys.Add(Shells);
        }
        int place = _rotation.Select(_keys, Clock.RealTime, eventRotationSeconds);
        if (place < 0)
            Hide();
        else if (place < _events.Count)
            Show(ProgressOf(_events[place]));
        else
            // The key of the shells is in the list only when their status is known.
            Show(new(Shells, shell, shellIcon, shells!.DailyDropCount, shells.DailyDropCap));
    }

    static Progress ProgressOf(GenericEventRuntime.MonsterDropProgress found)
    {
        Item? coin = found.resources.currencyItem;
        return new(found.eventId, coin, coin?.itemIcon, found.count, found.cap);
    }

    protected override void Created()
    {
        _group = Object.Need<Group>();
        Object.Need<Button>().Clicked += () =>
            PopupCanvasManager.Instance.OpenItemSubPopup(_shown.Coin, Object.Get<Box>());
    }

    protected override void Enabled()
    {
        EventManager.Instance.OnRoomStart += RoomStarted;
        RefreshFromCache();
    }

    protected override void Disabled()
    {
        EventManager.Instance.OnRoomStart -= RoomStarted;
        Hide();
    }

    protected override void Update()
    {
        if (Clock.IsRealOver(_nextLook))
        {
            _nextLook = Clock.RealTime + LookSeconds;
            RefreshFromCache();
        }
        if (_changesSince is { } since)
            Fade((float)(Clock.RealTime - since) / eventTransitionSeconds);
    }

    /// <summary>Asks the server, since a new day may have begun for the shells.</summary>
    void RoomStarted(Room room)
    {
        if (!IsWithoutEvents && AuthRuntimeContext.Uid is { Length: > 0 })
            ShellCollectEventService
                .Instance.GetStatusAsync(CancellationToken.None, forceRefresh: false)
                .Watch("asking for the shells");
    }

    void Show(Progress next)
    {
        bool isOther = _shown.Key is not null && next.Key != _shown.Key;
        _wanted = next;
        if (_changesSince is not null)
            return;
        if (isOther)
            _changesSince = Clock.RealTime;
        else
            Write();
    }

    /// <summary>Fades the old event out, and the new one in.</summary>
    void Fade(float part)
    {
        if (part >= 0.5f)
            Write();
        if (part >= 1)
            _changesSince = null;
        _group.alpha = Ease.Soft.At(Math.Min(1, Math.Abs(2 * part - 1)));
    }

    void Write()
    {
        if (_changesSince is null)
            _group.alpha = 1;
        if (_shown == _wanted)
            return;
        if (_wanted.Count > _shown.Count && _wanted.Key == _shown.Key && _wanted.Coin is { } coin)
            Game.Own<FirstNotes>().Tell(coin);
        _shown = _wanted;
        _group.letsThrough = false;
        int cap = _shown.Cap,
            count = Math.Min(_shown.Count, cap);
        currencyIcon.picture = _shown.Icon;
        progressSlider.most = cap;
        progressSlider.Set(count, tell: false);
        progressText.WriteBy(() => Game.Of<Texts>().Format("hud.drops_today", count, cap));
    }

    void Hide()
    {
        _rotation.Reset();
        _shown = default;
        _wanted = default;
        _changesSince = null;
        (_group.alpha, _group.letsThrough) = (0, true);
    }

    readonly record struct Progress(string? Key, Item? Coin, Picture? Icon, int Count, int Cap);
}
