using Engine;
using OutGame.Auth;

/// <summary>
/// How many of an event's coins the player has found today, and how many there are at most. Events take turns. Coins
/// are first counted while a note tells him what they are for: a number that came before would mean nothing to him.
/// </summary>
public sealed class ShellCollectEventGaugeUI : Component
{
    const float LookSeconds = 0.2f,
        NameSeconds = 2;

    public required Slider progressSlider;
    public required Text progressText;
    public required Image currencyIcon;

    /// <summary>Names the coins that are counted. Switched off while there are none.</summary>
    public required NumberName coin;
    public float eventRotationSeconds = 8,
        eventTransitionSeconds = 0.4f;

    readonly CoinsToday _coins = new();
    readonly List<CoinsToday.Found> _found = [];
    readonly List<string> _events = [];
    readonly HashSet<Item> _explained = [];
    readonly EventMonsterDropGaugeRotation _rotation = new();
    Group _group = null!; // Made when it is created.

    /// <summary>What the gauge shows, and what it will show when it has faded from one event to the next.</summary>
    CoinsToday.Found? _shown,
        _wanted;
    double _nextLook;

    /// <summary>When the change to another event began; null while there is none.</summary>
    double? _changesSince;

    /// <summary>Until then coins that are counted for the first time are named in place of their number.</summary>
    double? _namedUntil;

    /// <summary>True in the camp and in the tutorial.</summary>
    static bool IsWithoutEvents =>
        GameManager.Instance.CurrentState is GameManager.GameState.Camp or GameManager.GameState.Tutorial;

    /// <summary>Enemies of the hidden mine drop nothing for events, and neither do those who come in waves.</summary>
    static bool IsWithoutDrops =>
        SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.StoneDaily
        || GameManager.Instance.CurrentRoom is { IsAlive: true, IsWaveBattleRoom: true };

    /// <summary>Shows what the game knows already, without asking the server.</summary>
    public void RefreshFromCache()
    {
        _found.Clear();
        _events.Clear();
        if (!IsWithoutEvents && !IsWithoutDrops)
            foreach (CoinsToday.Found one in _coins.Count())
                if (IsExplained(one))
                {
                    _found.Add(one);
                    _events.Add(one.Event);
                }
        // Whoever reads what a coin is for looks for its number, and not for that of another one.
        int place = _found.FindIndex(static one => Game.Own<FirstNotes>().IsTelling(one.Coin));
        if (place < 0)
            place = _rotation.Select(_events, Clock.RealTime, eventRotationSeconds);
        if (place < 0)
            Hide();
        else
            Show(_found[place]);
    }

    protected override void Created()
    {
        _group = Object.Need<Group>();
        Object.Need<Button>().Clicked += () =>
            PopupCanvasManager.Instance.OpenItemSubPopup(_shown?.Coin, Object.Get<Box>());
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
        if (_namedUntil is { } until && Clock.IsRealOver(until))
            WriteCount();
    }

    /// <summary>Asks the server, since a new day may have begun for the shells.</summary>
    void RoomStarted(Room room)
    {
        if (!IsWithoutEvents && AuthRuntimeContext.Uid is { Length: > 0 })
            ShellCollectEventService
                .Instance.GetStatusAsync(CancellationToken.None, forceRefresh: false)
                .Watch("asking for the shells");
    }

    bool IsExplained(CoinsToday.Found one)
    {
        if (_explained.Contains(one.Coin))
            return true;
        FirstNotes notes = Game.Own<FirstNotes>();
        if (one.Count > 0)
            notes.Tell(one.Coin);
        return (notes.IsTelling(one.Coin) || !RewardUses.IsUntold(one.Coin)) && _explained.Add(one.Coin);
    }

    void Show(CoinsToday.Found next)
    {
        bool isOther = _shown is { } shown && next.Event != shown.Event;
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
        if (_shown == _wanted || _wanted is not { } wanted)
            return;
        bool isOther = _shown?.Event != wanted.Event;
        _shown = wanted;
        _group.letsThrough = false;
        (coin.item, coin.Object.IsOn) = (wanted.Coin, true);
        currencyIcon.picture = wanted.Coin.itemIcon;
        progressSlider.most = wanted.Most;
        progressSlider.Set(wanted.CountToMost, tell: false);
        if (isOther && ToldBefore.TryKeep($"counted_{wanted.Coin.itemID}"))
        {
            _namedUntil = Clock.RealTime + NameSeconds;
            progressText.Show(wanted.Coin.localizedName.Name);
        }
        else
            WriteCount();
    }

    void WriteCount()
    {
        _namedUntil = null;
        if (_shown is { } shown)
            progressText.WriteBy(() => Game.Of<Texts>().Format("hud.drops_today", shown.CountToMost, shown.Most));
    }

    void Hide()
    {
        _rotation.Reset();
        _shown = null;
        _wanted = null;
        _changesSince = null;
        _namedUntil = null;
        (_group.alpha, _group.letsThrough) = (0, true);
        coin.Object.IsOn = false;
    }
}
