using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The moon festival in the list of special modes: whether it is on, what unlocks it, and the way in. The file "Entry"
/// has the popup in which a song is chosen, and "Launch" the way from there into the song.
/// </summary>
public sealed partial class MoonFestivalPopupController : Component
{
    public required GenericEventResources eventResources;

    /// <summary>The festival's window in the list.</summary>
    public required Box slot;
    public required Button slotButton;
    public required ModeScene scene;
    public required ModeState state;
    public required Text remainingText;

    readonly SongPreview _preview = new();
    MoonFestivalEnterPopupUI? _entry;

    /// <summary>The scenery behind the entry while it is open.</summary>
    RestingWater? _water;

    /// <summary>The text that says why a song couldn't begin; null if nothing went wrong.</summary>
    string? _errorKey;
    int _refreshVersion;
    long? _lastSecond;

    /// <summary>The player has chosen a song, and it is about to begin.</summary>
    bool _launching;

    /// <summary>The player came straight from the camp and doesn't know that the list of modes is open.</summary>
    bool _isFromCamp;

    /// <summary>The festival as the server last told it; null while there is none.</summary>
    public GenericEventStatus? Status { get; private set; }
    public int SelectedSongIndex { get; private set; }
    public int SelectedDifficulty { get; private set; } = 1;

    bool EventActive => Status is { active: true } status && !status.HasEnded(DailyResetPolicy.NowUtcMs);

    /// <summary>Null as long as the festival has no songs.</summary>
    static MoonCollectSettings? Settings =>
        MoonFesModeManager.Instance.Settings is { HasSongCatalog: true } settings ? settings : null;

    MoonCollectSongCharts SelectedSong => Settings!.songs[SelectedSongIndex]; // Every caller has looked for songs.

    /// <summary>Asks the server what there is now. Only the newest answer counts.</summary>
    public void Refresh() => RefreshAsync().Watch("asking for the moon festival");

    /// <param name="serverNowUtcMs">Changes nothing: the game's clock has it from the answer itself.</param>
    public void BindStatus(GenericEventStatus? value, long serverNowUtcMs)
    {
        Status = value;
        Apply();
    }

    protected override void Created() => slotButton.Clicked += OpenEntry;

    protected override void Enabled()
    {
        Apply();
        Refresh();
        RecoverAsync().Watch("settling a song that was torn away");
    }

    protected override void Update()
    {
        _water?.Step();
        long second = (long)Clock.RealTime;
        if (second == _lastSecond)
            return;
        _lastSecond = second;
        Apply();
    }

    protected override void Disabled()
    {
        CloseEntry();
        HideWater();
    }

    async Task RefreshAsync()
    {
        int version = ++_refreshVersion;
        ServerAnswer<GenericEventResponse> answer = await BackendClient.Ask(
            BackendClients.GenericEvent.GetActiveEventsAsync(CancellationToken.None, forceRefresh: false)
        );
        if (!IsAlive || version != _refreshVersion)
            return;
        List<GenericEventStatus> found = answer.Granted?.events.FindAll(one =>
            one is { resourceId: MoonFestivalRules.ResourceId, minigameEnabled: true }
            && eventResources.Matches(one.resourceId, one.currencyItemId)
        )
            ?? [];
        // With two festivals at once, nothing would say which one pays for a song.
        BindStatus(found is [var only] ? only : null, answer.Granted?.serverNowUtcMs ?? 0);
    }

    async Task RecoverAsync()
    {
        if (await MoonFestivalRunClient.TrySettleLeft() && IsAlive)
            Refresh();
    }

    /// <summary>Shows everything as it is now.</summary>
    void Apply()
    {
        if (Settings is not { } settings)
            return;
        bool isActive = EventActive,
            isOpen = MoonFestivalRules.IsSongUnlocked(settings.songs[0]);
        slot.Object.IsOn = isActive;
        slotButton.isPressable = isActive && isOpen && !_launching;
        scene.Show(isOpen ? ModeScene.Light.Day : ModeScene.Light.Night);
        state.Object.IsOn = !isOpen;
        if (!isOpen)
            state.Show(isOpen: false, static () => MoonFestivalRules.UnlockText);
        ShowTimeLeft();
        if (_entry is not { Object.IsOn: true } entry)
            return;
        if (!isActive && !_launching)
            CloseEntry();
        ShowEntry(entry, isActive);
    }

    void ShowTimeLeft()
    {
        if (Status is { endsAtUtcMs: >= 1 and var end } && TimeLeft.Until(end) is { IsOver: false } left)
            remainingText.Show("time.clock", left);
        else
            remainingText.Value = "";
    }
}
