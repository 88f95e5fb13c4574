using Engine;
using OutGame.Backend;

/// <summary>
/// The second page of the quests: the banner of the player's rank, what leads to the next one, and the rewards that
/// wait.
/// </summary>
public sealed class AchievementTab : Component
{
    // The numbers of the tabs.
    const int QuestPage = 0,
        AchievementPage = 1;

    const float ClaimableHeight = 146,
        RunningHeight = 130;

    public required Tabs tabs;
    public required Rows achievementList;
    public required Box way,
        above,
        team,
        questPage,
        achievementPage,
        next,
        pin;
    public required Image gradeBannerImage,
        filling;
    public required Text gradeNameText,
        nextNameText,
        scoreText;
    public required Button claimAllButton,
        claimAllAchievementsButton,
        gradeListButton;

    readonly List<Achievement> _rows = [];
    PageDot _dot = null!; // Made when it is created.

    /// <summary>How many rewards of quests waited when the popup was last closed.</summary>
    int? _questsWhenLeft;
    bool _isStale,
        _isClaiming;

    static AchievementManager Achievements => AchievementManager.Instance;
    static int? WaitingQuests =>
        DailyQuestManager.Instance.IsInitialized ? DailyQuestManager.Instance.CountClaimable() : null;

    protected override void Created()
    {
        _dot = new(pin, achievementPage);
        achievementList.HeightOf = row => Achievements.GetFocus(_rows[row]).CanClaim ? ClaimableHeight : RunningHeight;
        tabs.Chosen += Turn;
        claimAllAchievementsButton.Authored += () => Claim("", 0);
        gradeListButton.Authored += static () => Popups.Open<AchievementRanksPopupUI>();
    }

    protected override void Enabled()
    {
        Achievements.OnProgressChanged += MarkStale;
        MarkStale();
        bool wasHere = achievementPage.Object.IsOn;
        ChoosePage();
        // Choosing a page turns to it only if another one was open.
        if (wasHere && achievementPage.Object.IsOn)
            Turn(AchievementPage);
    }

    protected override void Disabled()
    {
        _questsWhenLeft = WaitingQuests;
        Achievements.OnProgressChanged -= MarkStale;
    }

    /// <summary>However many changes a step brings, the page is filled once, and only while it can be seen.</summary>
    protected override void Update()
    {
        if (_isStale)
        {
            if (achievementPage.Object.IsOn)
                Refresh();
            _dot.Waiting = Achievements.All.Count(one => Achievements.GetFocus(one).CanClaim);
            _isStale = false;
        }
        _dot.Look();
    }

    void MarkStale() => _isStale = true;

    /// <summary>
    /// Opens the page that was open last, unless only the other one has rewards. If quests were completed since then,
    /// theirs is opened: their rewards are gone tomorrow.
    /// </summary>
    void ChoosePage()
    {
        // Null until today's quests are there.
        if (WaitingQuests is not { } quests)
            return;
        bool hasAchievements = Achievements.HasClaimableAchievementRewards();
        if (quests > 0 && (!hasAchievements || quests != _questsWhenLeft))
            tabs.Choose(QuestPage);
        else if (quests == 0 && hasAchievements)
            tabs.Choose(AchievementPage);
    }

    void Turn(int tab)
    {
        bool isHere = tab == AchievementPage;
        way.Object.IsOn = above.Object.IsOn = questPage.Object.IsOn = claimAllButton.Object.IsOn = !isHere;
        team.Object.IsOn = achievementPage.Object.IsOn = claimAllAchievementsButton.Object.IsOn = isHere;
        if (isHere)
        {
            Refresh();
            Achievements.ForceFlushProgressAsync().Watch("reading achievements");
        }
        // Keys needn't go all the way around the list.
        Button claims = isHere ? claimAllAchievementsButton : claimAllButton;
        if (claims.isPressable && KeyCursor.Instance.At?.Object.IsIn(tabs.Object) == true)
            KeyCursor.Instance.OfferNext(claims);
    }

    void Refresh()
    {
        ShowTeam(Achievements.Score);
        _rows.Clear();
        _rows.AddRange(Achievements.All.OrderByDescending(PlaceOf));
        achievementList.Show(_rows, (AchievementSlotUI slot, Achievement one) => slot.Setup(one, Achievements, Claim));
        claimAllAchievementsButton.isPressable = !_isClaiming && Achievements.HasClaimableAchievementRewards();
    }

    /// <summary>
    /// Achievements whose reward waits come first, then the nearest ones, and last the completed ones.
    /// </summary>
    static float PlaceOf(Achievement one)
    {
        (int step, int total, bool canClaim) = Achievements.GetFocus(one);
        float part = (float)total / one.TargetOf(step);
        return canClaim ? 2
            : part >= 1 ? -1
            : part;
    }

    void ShowTeam(int score)
    {
        int rank = AchievementNameplateRules.GetRankNumberFromScore(score);
        gradeBannerImage.picture = AchievementNameplateTitles.BannerOf(rank);
        gradeNameText.Show(AchievementNameplateTitles.GetEntryKeyForRank(rank));
        bool hasNext = rank <= AchievementRanks.Last;
        next.Object.IsOn = hasNext;
        // The bar shows the whole score, as the numbers on it do, and doesn't begin anew with each rank.
        filling.filled = hasNext ? (float)score / (rank * AchievementRanks.Step) : 1;
        scoreText.Value = hasNext
            ? string.Create(Texts.Writing, $"{score:N0} / {rank * AchievementRanks.Step:N0}")
            : score.ToString("N0", Texts.Writing);
        if (!hasNext)
            return;
        next.Object.Need<Image>().picture = AchievementNameplateTitles.BannerOf(rank + 1);
        nextNameText.Show(AchievementNameplateTitles.GetEntryKeyForRank(rank + 1));
    }

    void Claim(string achievementId, int step)
    {
        if (!_isClaiming)
            ClaimAsync(achievementId, step).Watch("taking a reward");
    }

    async Task ClaimAsync(string achievementId, int step)
    {
        using var wait = new SlowWait(SlowWait.UsualSeconds);
        _isClaiming = true;
        claimAllAchievementsButton.isPressable = false;
        try
        {
            ServerAnswer<AchievementStateResponse> answer = await Achievements.ClaimRewardAsync(achievementId, step);
            if (answer.Granted is { } granted)
                ShowRewards(granted.grantedRewards);
            else
                TellWhy(answer.Refused);
        }
        finally
        {
            _isClaiming = false;
            _isStale = true;
        }
    }

    static void ShowRewards(List<AchievementGrantedRewardFb> paid)
    {
        if (paid.Count > 0)
            PopupCanvasManager.Instance.OpenRewardPopup(GrantedThings.Of(RewardSettlement.From(paid)));
    }

    /// <param name="reason">As <see cref="ServerAnswer{T}.Refused"/> says it.</param>
    static void TellWhy(string? reason)
    {
        // It was paid before, which the page shows by now.
        if (reason == "ALREADY_CLAIMED")
            return;
        string own = "dq_" + reason;
        if (Game.Of<Texts>().Find(own) is not null)
            SystemMessages.Refuse(own);
        else
            Refusals.TellUnclaimed(reason);
    }
}
