using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>The rankings, one board at a time.</summary>
public sealed class LeaderboardPopupUI : PopupUI
{
    const float RefreshCooldownSeconds = 60,
        StepSeconds = 0.12f,
        RiseSeconds = 0.24f,
        Rise = 380;
    const string GlobalView = LeaderboardService.GlobalView,
        Settling = "settling",
        Final = "final";

    public required LeaderboardLayout layout;
    public required Tabs tabs;
    public required Button refreshButton,
        rankingScopeToggle;
    public required Text titleText,
        scopeToggleText,
        borderBlockadeSeasonText;
    public required Faces faces;
    public string defaultCategory = LeaderboardService.CategoryCombatPower;

    /// <summary>Changes nothing: everybody gets the same number of players around him.</summary>
    public int neighborRadius = LeaderboardService.DefaultContextRadius;

    RankedBoard _board = RankedBoard.Of(LeaderboardService.CategoryCombatPower);
    string? _pendingOpenCategory;

    /// <summary>The answer whose rows are shown. It is always about the current board.</summary>
    LeaderboardGetResponse? _currentResponse;

    /// <summary>Of the current board: null for the usual one.</summary>
    string? _view;

    /// <summary>The next answer comes from the server, and counts the player's present score.</summary>
    bool _isRefreshing;

    /// <summary>For others to read.</summary>
    public Box loadingIndicator => faces.waiting;

    public string DefaultCategoryForOpen =>
        defaultCategory.Length > 0 ? defaultCategory : LeaderboardService.CategoryCombatPower;

    static LeaderboardService Boards => LeaderboardService.Instance;
    static BorderBlockadeService Raid => BorderBlockadeService.Instance;

    bool IsGlobal => _currentResponse?.viewMode == GlobalView;

    /// <summary>
    /// Opens the popup with this board the next time, or turns to it at once. An unknown board is ignored.
    /// </summary>
    public void RequestOpenCategory(string category)
    {
        if (RankedBoard.Find(category) is null)
            return;
        if (IsOpen)
            ShowBoard(category);
        else
            _pendingOpenCategory = category;
    }

    protected override void Created()
    {
        base.Created();
        tabs.Chosen += tab => Choose(RankedBoard.All.First(board => board.Tab == tab));
        refreshButton.Clicked += Refresh;
        rankingScopeToggle.Clicked += ToggleScope;
    }

    protected override void Enabled()
    {
        base.Enabled();
        UserProfileService.Instance.OnProfileChanged += ProfileChanged;
        Raid.OverviewChanged += OverviewChanged;
    }

    protected override void Disabled()
    {
        UserProfileService.Instance.OnProfileChanged -= ProfileChanged;
        Raid.OverviewChanged -= OverviewChanged;
        base.Disabled();
    }

    protected override void Update() =>
        refreshButton.isPressable = Clock.IsRealOver(Game.Own<Refreshed>().At + RefreshCooldownSeconds);

    protected override void OnOpen()
    {
        base.OnOpen();
        ShowSeason(Raid.PeekCachedOverview(allowStale: true));
        Raid.WarmupOverview();
        ShowBoard(_pendingOpenCategory ?? DefaultCategoryForOpen);
    }

    protected override void Shown() => Run(Co_RiseSteps());

    void ShowBoard(string category)
    {
        _pendingOpenCategory = null;
        _board = RankedBoard.Of(category);
        _view = null;
        tabs.Choose(_board.Tab);
        Load(isRefreshing: false);
    }

    void Choose(RankedBoard board)
    {
        if (board == _board)
            return;
        _board = board;
        if (board.HasSeasons)
            _view = null;
        Load(isRefreshing: false);
    }

    /// <summary>
    /// Reads the board anew. The button is locked for a minute then, even if the popup is closed and opened again.
    /// </summary>
    void Refresh()
    {
        Game.Own<Refreshed>().At = Clock.RealTime;
        refreshButton.isPressable = false; // At once, since a second finger may press in the same step.
        Load(isRefreshing: true);
    }

    void ToggleScope()
    {
        _view = IsGlobal ? null : GlobalView;
        Load(isRefreshing: false);
    }

    /// <summary>Refreshed rows stay until the new ones are there, but those of another board or season go.</summary>
    void Load(bool isRefreshing)
    {
        _isRefreshing = isRefreshing;
        if (isRefreshing && _currentResponse is not null && !_board.HasSeasons)
        {
            faces.AskAgain();
            return;
        }
        Clear();
        faces.Ask(layout.entries, Read, Take);
    }

    async Task<LeaderboardGetResponse> Read(CancellationToken ct)
    {
        LeaderboardGetResponse? old = _currentResponse;
        (string category, string? view, bool isRefreshing) = (_board.Category, _view, _isRefreshing);
        if (isRefreshing && old is not { readOnly: true })
            await Boards.SubmitCurrentCategoryScoreAsync(category, forceSubmit: true, ct);
        ServerAnswer<LeaderboardGetResponse> answer = await BackendClient.Ask(
            Boards.Read(category, season: null, view, isRefreshing, ct)
        );
        if (answer.Granted is not null || old is null || old != _currentResponse || !IsActive)
            return answer.OrFail();
        SystemMessages.Refuse(SystemMessages.Unreachable);
        return old;
    }

    void Take(LeaderboardGetResponse answer)
    {
        Apply(answer, preserveScroll: false);
        // If the player's score is better than the one on the board, it is sent, and the board is read again.
        if (
            !_isRefreshing
            && answer is { readOnly: false, myEntry: { } mine }
            && _board.Own?.Invoke() is { } own
            && (own.First, own.Second).CompareTo((mine.scorePrimary, mine.scoreSecondary)) > 0
        )
            Load(isRefreshing: true);
    }

    void Apply(LeaderboardGetResponse answer, bool preserveScroll)
    {
        if (answer.unsupported)
        {
            Clear();
            layout.ShowEmptyState("leaderboard_unsupported");
            return;
        }
        _currentResponse = answer;
        ShowHeader();
        layout.ApplyEntries(answer, _board.Category, preserveScroll);
    }

    void Clear()
    {
        _currentResponse = null;
        ShowHeader();
        layout.Clear();
        layout.ShowEmptyState(null);
    }

    /// <summary>
    /// Shows what belongs to the whole board: its season, and the button for the board of all players. The title is
    /// only seen for a raid season that has ended, and says whether its results are final.
    /// </summary>
    void ShowHeader()
    {
        string? state = _board.HasSeasons
            ? _currentResponse?.resultState switch
            {
                Settling => "leaderboard_settling",
                Final => "leaderboard_final",
                _ => null,
            }
            : null;
        titleText.Object.IsOn = state is not null;
        if (state is not null)
            titleText.WriteBy(() => $"{Game.Of<Texts>().Get("leaderboard_title")} · {Game.Of<Texts>().Get(state)}");
        if (_currentResponse is { seasonNumber: > 0 and var season })
            borderBlockadeSeasonText.Show("UI_SeasonCount_Name", season);
        rankingScopeToggle.Object.IsOn = _currentResponse is { canViewGlobal: true } && !_board.HasSeasons;
        // From the board of all players, it leads back to the results of the player's own.
        scopeToggleText.Show(IsGlobal ? "leaderboard_final" : "leaderboard_view_global");
    }

    /// <summary>When another season has begun, its players take the place of those who are shown.</summary>
    void OverviewChanged(BorderBlockadeGetActiveEventsResponse overview)
    {
        ShowSeason(overview);
        if (
            _board is { HasSeasons: true, KnownSeason: { } now }
            && _currentResponse is { seasonId: { Length: > 0 } shown }
            && shown != now
        )
            Load(isRefreshing: false);
    }

    void ShowSeason(BorderBlockadeGetActiveEventsResponse? overview)
    {
        if (overview is { seasonNumber: > 0 })
            borderBlockadeSeasonText.Show("UI_SeasonCount_Name", overview.seasonNumber);
        // Only when the popup opens. Later news without a number leaves the one that is shown.
        else if (!IsOpen)
            borderBlockadeSeasonText.Show("UI_SeasonCount_Name", "-");
    }

    /// <summary>Shows the player's new name and face at once.</summary>
    void ProfileChanged(ProfileMineDto profile)
    {
        if (IsOpen && _currentResponse is { } shown)
            Apply(shown, preserveScroll: true);
    }

    /// <summary>The three steps rise one after the other, the third first.</summary>
    IEnumerator Co_RiseSteps()
    {
        foreach (LeaderboardEntrySlotUI step in layout.topRanks)
            Place(step, 0);
        for (int i = layout.topRanks.Length - 1; i >= 0; i--)
        {
            LeaderboardEntrySlotUI step = layout.topRanks[i];
            Game.Tweens.Run(step, RiseSeconds, part => Place(step, part)).InRealTime();
            yield return Wait.RealSeconds(StepSeconds);
        }

        static void Place(LeaderboardEntrySlotUI step, float part)
        {
            step.Object.Need<Box>().Shift = new(0, Rise * (part - 1));
        }
    }

    /// <summary>When the rankings were last refreshed by hand. It outlives the popup.</summary>
    sealed class Refreshed
    {
        public double At = double.NegativeInfinity;
    }
}
