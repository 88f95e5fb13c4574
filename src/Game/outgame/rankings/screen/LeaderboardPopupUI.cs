using System.Collections;
using Engine;

/// <summary>
/// The rankings, one board at a time. Each request has a number, and only the answer to the last one is shown.
/// </summary>
public sealed class LeaderboardPopupUI : PopupUI
{
    const float RefreshCooldownSeconds = 60,
        SlowSeconds = 0.2f,
        StepSeconds = 0.12f,
        RiseSeconds = 0.24f,
        Rise = 380;
    const int DefaultNeighborRadius = LeaderboardService.DefaultContextRadius;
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
    public required Box loadingIndicator;
    public string defaultCategory = LeaderboardService.CategoryCombatPower;
    public int neighborRadius = DefaultNeighborRadius;

    string _currentCategory = "";
    string? _pendingOpenCategory;

    /// <summary>The answer whose rows are shown. It is always about the current board.</summary>
    LeaderboardGetResponse? _currentResponse;
    int _loadRequestVersion;

    /// <summary>The real time from which the loading wheel is shown. Null while no request is under way.</summary>
    double? _wheelAt;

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
        tabs.Chosen += tab => Choose(RankedBoard.All.First(board => board.Tab == tab).Category);
        refreshButton.Clicked += Refresh;
        rankingScopeToggle.Clicked += ToggleScope;
    }

    protected override void Enabled()
    {
        base.Enabled();
        UserProfileService.Instance.OnProfileChanged += ProfileChanged;
        Raid.OverviewChanged += ShowSeason;
    }

    protected override void Disabled()
    {
        UserProfileService.Instance.OnProfileChanged -= ProfileChanged;
        Raid.OverviewChanged -= ShowSeason;
        base.Disabled();
        // Answers that arrive later are ignored.
        _loadRequestVersion++;
        _wheelAt = null;
    }

    protected override void Update()
    {
        // A request that is answered quickly shows no wheel, since that would only flicker. The wheel covers no
        // buttons.
        loadingIndicator.Object.IsOn = _wheelAt is { } from && Clock.IsRealOver(from);
        refreshButton.isPressable = Clock.IsRealOver(Game.Own<Refreshed>().At + RefreshCooldownSeconds);
    }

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
        _currentResponse = null;
        _currentCategory = category;
        Boards.SetRequestedViewMode(null);
        if (RankedBoard.Find(category) is { } board)
            tabs.Choose(board.Tab);
        LoadCategory(category, forceRefresh: false);
    }

    void Choose(string category)
    {
        if (category == _currentCategory)
            return;
        _currentCategory = category;
        if (category == LeaderboardService.CategoryBorderBlockade)
            Boards.SetRequestedViewMode(null);
        LoadCategory(category, forceRefresh: false);
    }

    /// <summary>
    /// Reads the board anew. The button is locked for a minute then, even if the popup is closed and opened again.
    /// </summary>
    void Refresh()
    {
        Game.Own<Refreshed>().At = Clock.RealTime;
        refreshButton.isPressable = false; // At once, since a second finger may press in the same step.
        LoadCategory(_currentCategory, forceRefresh: true);
    }

    void ToggleScope()
    {
        Boards.SetRequestedViewMode(IsGlobal ? null : GlobalView);
        LoadCategory(_currentCategory, forceRefresh: false);
    }

    void LoadCategory(string category, bool forceRefresh)
    {
        int number = ++_loadRequestVersion;
        _wheelAt = null;
        layout.ShowEmptyState(null);
        bool isRaid = category == LeaderboardService.CategoryBorderBlockade;
        // The season of a raid is only found out with the request.
        string? season = isRaid ? null : LeaderboardService.GetSeasonIdForCategory(category);
        if (!forceRefresh && !isRaid && Boards.GetCached(category, season, allowStaleContext: true) is { } known)
        {
            Apply(known, preserveScroll: false);
            CatchUp(known);
            return;
        }
        bool sendsScore = forceRefresh && !isRaid && _currentResponse is not { readOnly: true };
        bool keepsRows = forceRefresh && !isRaid && _currentResponse is not null;
        if (!keepsRows)
        {
            _currentResponse = null;
            ShowHeader();
            layout.Clear();
        }
        _wheelAt = Clock.RealTime + (forceRefresh ? 0 : SlowSeconds);
        Load(new(number, category, season, forceRefresh, sendsScore, keepsRows)).Watch("reading a ranking");
    }

    async Task Load(Request request)
    {
        if (request.SendsScore)
            await Boards.SubmitCurrentCategoryScoreAsync(request.Category, forceSubmit: true, CancellationToken.None);
        if (request.Number != _loadRequestVersion)
            return;
        LeaderboardGetResponse answer = await Boards.GetAsync(
            request.Category,
            request.Season,
            request.IsForced,
            Math.Clamp(neighborRadius, 1, DefaultNeighborRadius),
            CancellationToken.None
        );
        // A newer request has taken over the wheel.
        if (request.Number != _loadRequestVersion)
            return;
        _wheelAt = null;
        if (answer.ok)
        {
            Apply(answer, preserveScroll: false);
            if (!request.IsForced)
                CatchUp(answer);
        }
        else if (request.KeepsRows)
            PopupCanvasManager.Instance.ShowSystemMessageType2(SystemMessages.Unreachable, SystemMessages.UsualSeconds);
        else
            ShowNothing("leaderboard_load_failed");
    }

    /// <summary>
    /// If the player's score is better than the one on the board, it is sent, and the board is read again.
    /// </summary>
    void CatchUp(LeaderboardGetResponse told)
    {
        if (
            told is { readOnly: false, myEntry: { } mine }
            && RankedBoard.Find(_currentCategory)?.Own?.Invoke() is var (first, second, _)
            && (first, second).CompareTo((mine.scorePrimary, mine.scoreSecondary)) > 0
        )
            LoadCategory(_currentCategory, forceRefresh: true);
    }

    void Apply(LeaderboardGetResponse answer, bool preserveScroll)
    {
        if (answer.unsupported)
        {
            ShowNothing("leaderboard_unsupported");
            return;
        }
        _currentResponse = answer;
        ShowHeader();
        layout.ApplyEntries(answer, _currentCategory, preserveScroll);
    }

    void ShowNothing(string message)
    {
        _currentResponse = null;
        ShowHeader();
        layout.Clear();
        layout.ShowEmptyState(message);
    }

    /// <summary>
    /// Shows what belongs to the whole board: its season, and the button for the board of all players. The title is
    /// only seen for a raid season that has ended, and says whether its results are final.
    /// </summary>
    void ShowHeader()
    {
        string? state =
            _currentCategory == LeaderboardService.CategoryBorderBlockade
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
        rankingScopeToggle.Object.IsOn =
            _currentResponse is { canViewGlobal: true }
            && _currentCategory != LeaderboardService.CategoryBorderBlockade;
        scopeToggleText.Show(IsGlobal ? "leaderboard_final" : "leaderboard_view_global");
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
        if (!IsOpen)
            return;
        string? season = LeaderboardService.GetSeasonIdForCategory(_currentCategory);
        if (Boards.GetCached(_currentCategory, season, allowStaleContext: false) is { } known)
            Apply(known, preserveScroll: true);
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

    /// <param name="IsForced">Asks the server even if the board is known.</param>
    /// <param name="SendsScore">Sends the player's own score first, so that it is in the answer.</param>
    /// <param name="KeepsRows">The old rows of the same board stay until the new ones are there.</param>
    readonly record struct Request(
        int Number,
        string Category,
        string? Season,
        bool IsForced,
        bool SendsScore,
        bool KeepsRows
    );

    /// <summary>When the rankings were last refreshed by hand. It outlives the popup.</summary>
    sealed class Refreshed
    {
        public double At = double.NegativeInfinity;
    }
}
