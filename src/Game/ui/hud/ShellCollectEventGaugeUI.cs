using System.Globalization;
using Engine;

/// <summary>How much of an event's coins the day has brought, for a moment after each find in a run. Several events take turns.</summary>
public sealed class ShellCollectEventGaugeUI : Component
{
    const string Shells = "legacy:shell";
    const float LookSeconds = 0.2f;

    public required Text progressText;
    public required Image currencyIcon;
    public required Picture shellIcon;
    public float eventRotationSeconds = 2, eventTransitionSeconds = 0.4f;

    readonly List<GenericEventRuntime.MonsterDropProgress> _events = [];
    readonly List<string> _keys = [];

    /// <summary>Of each event, what was known last, and until when its find is news.</summary>
    readonly Dictionary<string, (int Count, double NewUntil)> _known = [];
    readonly EventMonsterDropGaugeRotation _rotation = new();
    Group? _group;
    Progress _shown, _wanted;
    double _nextLook, _changesSince = -1;

    /// <summary>In the camp, and where somebody learns to fight.</summary>
    static bool IsWithoutEvents => GameManager.InstanceOrNone is { CurrentState: GameManager.GameState.Camp or GameManager.GameState.Tutorial };

    /// <summary>Nobody there drops anything.</summary>
    static bool IsInMine => SaveLoadDataManager.InstanceOrNone is { CurrentGameMode: GameModeType.StoneDaily };

    /// <summary>Asks no server.</summary>
    public void RefreshFromCache()
    {
        _keys.Clear();
        ShellCollectEventService.StatusSnapshot? shells = ShellCollectEventService.Instance.CachedStatus;
        if (!IsWithoutEvents && !IsInMine)
        {
            GenericEventRuntime.GetMonsterDropProgress(_events);
            foreach (GenericEventRuntime.MonsterDropProgress one in _events) Notice(one.eventId, one.count);
            if (shells is { FromServer: true, EventActive: true, DailyDropCap: > 0 }) Notice(Shells, shells.DailyDropCount);
        }
        int place = _rotation.Select(_keys, Clock.RealTime, eventRotationSeconds);
        if (place < 0)
        {
            Hide();
            return;
        }
        foreach (GenericEventRuntime.MonsterDropProgress one in _events)
            if (one.eventId == _keys[place])
            {
                Show(new(one.eventId, one.resources.currencyItem?.itemIcon, one.count));
                return;
            }
        Show(new(Shells, shellIcon, shells!.DailyDropCount)); // Its key is there only with it.
    }

    protected override void Created()
    {
        _group = Object.Get<Group>() ?? Object.Add(new Group());
        Hide();
    }

    protected override void Enabled()
    {
        if (EventManager.Instance is { } events) events.OnRoomStart += RoomStarted;
        RefreshFromCache();
    }

    protected override void Disabled()
    {
        if (EventManager.TryGetInstance(out EventManager? events)) events.OnRoomStart -= RoomStarted;
        Hide();
    }

    protected override void Update()
    {
        if (Clock.IsRealOver(_nextLook))
        {
            _nextLook = Clock.RealTime + LookSeconds;
            RefreshFromCache();
        }
        if (_changesSince >= 0) Fade((float)(Clock.RealTime - _changesSince) / eventTransitionSeconds);
    }

    /// <summary>A run that was continued begins its events here, and shells may have a new day.</summary>
    void RoomStarted(Room room)
    {
        if (IsWithoutEvents) return;
        GenericEventRuntime.BeginCurrentRun();
        if (OutGame.Auth.AuthRuntimeContext.Instance.FirebaseUid is { Length: > 0 }) ShellCollectEventService.Instance.GetStatusAsync(CancellationToken.None, forceRefresh: false).Watch("asking for the shells");
    }

    void Show(Progress next)
    {
        bool isOther = _shown.Key is not null && next.Key != _shown.Key;
        _wanted = next;
        if (!isOther && _changesSince < 0) Write();
        else if (isOther && _changesSince < 0) _changesSince = Clock.RealTime;
    }

    /// <summary>Out, and with the other one in.</summary>
    void Fade(float part)
    {
        if (part >= 0.5f && _shown != _wanted) Write();
        if (part >= 1) _changesSince = -1;
        float half = Math.Clamp(Math.Abs(2 * part - 1), 0, 1);
        _group!.alpha = half * half * (3 - 2 * half); // Made with it.
    }

    void Write()
    {
        if (_changesSince < 0) _group!.alpha = 1; // As above.
        SetApart(false);
        if (_shown == _wanted) return;
        _shown = _wanted;
        currencyIcon.picture = _shown.Icon;
        progressText.Value = _shown.Count.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>Those that were found together wait for each other.</summary>
    void Notice(string key, int count)
    {
        double now = Clock.RealTime, until = _known.TryGetValue(key, out (int Count, double NewUntil) known) ? known.NewUntil : 0;
        if (known.Count < count && until > 0) until = now + eventRotationSeconds * (_keys.Count + 1);
        _known[key] = (count, Math.Max(until, double.Epsilon));
        if (until > now) _keys.Add(key);
    }

    void Hide()
    {
        _rotation.Reset();
        (_shown, _wanted, _changesSince) = (default, default, -1);
        if (_group is { } group) group.alpha = 0;
        SetApart(true);
    }

    /// <summary>Hidden, it leaves no gap in its row.</summary>
    void SetApart(bool isApart)
    {
        if (Object.Get<Box>() is { } box) box.ignoresLayout = isApart;
    }

    readonly record struct Progress(string? Key, Picture? Icon, int Count);
}
