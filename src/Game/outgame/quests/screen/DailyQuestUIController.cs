using Engine;
using OutGame.Analytics;
using OutGame.Backend;
using static DailyQuestService;

/// <summary>
/// Fills the page of the daily quests and the way to their chest. <see cref="QuestPromises"/> claims the rewards.
/// </summary>
public sealed class DailyQuestUIController : Component
{
    const float FoldSeconds = 0.2f;

    /// <summary>
    /// A chest that can be opened counts as this many waiting rewards. As a single one it could go unnoticed: when the
    /// last claim opens the chest, one reward goes as another comes.
    /// </summary>
    const int Chest = 1000;

    public required Rows slotContainer;
    public required Faces faces;
    public required Slider progressSlider;
    public required Text progressCountText,
        milestoneRewardText;
    public required Button milestoneRewardButton,
        claimAllButton;
    public required FigureImage chest;
    public required Box stones,
        hopping,
        milestoneRewardPin,
        balloon,
        page,
        pin;
    public required Picture stone,
        litStone,
        shut,
        open;

    /// <summary>Where the hero stands on the way to the chest, by the number of claimed quests.</summary>
    public required float[] stops;

    /// <summary>The height of rows that can't be claimed. The others are as high as in their file.</summary>
    public float runningHeight = 130,
        doneHeight = 84;

    readonly List<DailyQuestData> _slots = [];
    readonly List<Image> _stones = [];

    /// <summary>The rows that are shrinking after a claim: the quest, and when it began.</summary>
    readonly Dictionary<string, double> _folding = [];

    /// <summary>Whether the rows show today's quests. At midnight these are forgotten.</summary>
    bool _isOfToday;

    /// <summary>The quests in the order in which they are shown.</summary>
    public IReadOnlyList<DailyQuestData> Slots => _slots;

    static DailyQuestManager Quests => DailyQuestManager.Instance;

    // Made when they are first needed, since the list is filled before this is created.
    PageDot Dot => field ??= new(pin, page);
    QuestPromises Promises => field ??= new(FoldSeconds + ChestWay.HopSeconds);
    ChestWay Way => field ??= new(progressSlider, hopping, stops);

    public void Open()
    {
        Way.Begin();
        _folding.Clear();
        _isOfToday = false;
        if (Quests.IsInitialized && !Quests.IsServerStateStaleForToday())
        {
            InitializeSlots();
            ReportView();
        }
        else
        {
            _slots.Clear();
            RefreshAllUI();
            faces.Ask(slotContainer, static _ => ReadAsync(forceRefresh: false), Take);
        }

        void Take(DailyQuestStatus status)
        {
            Quests.InitializeWithServerState(status);
            // An answer without quests is told to nobody.
            if (_slots.Count == 0)
                InitializeSlots();
            ReportView();
        }
    }

    /// <inheritdoc cref="QuestPromises.ClaimQuest"/>
    public Task OnQuestClaimRequested(string questId) => Promises.ClaimQuest(questId);

    public void OnMilestoneRewardClicked() => Promises.OpenChest().Watch("opening the chest");

    public void OnClaimAllClicked() => Promises.ClaimAll().Watch("taking all rewards");

    /// <summary>
    /// A number for these quests and rewards, in whatever order they come. It is part of a stored key, so it is the
    /// same after a restart.
    /// </summary>
    public static int BuildQuestClaimAllSignature(
        IReadOnlyList<string>? claimableQuestIds,
        IReadOnlyList<QuestRewardEntryFb>? previewRewards
    ) => ClaimKeys.SignatureOf(claimableQuestIds ?? [], previewRewards ?? []);

    protected override void Created()
    {
        slotContainer.HeightOf = record => HeightOf(_slots[record]);
        claimAllButton.Authored += OnClaimAllClicked;
        milestoneRewardButton.Authored += OnMilestoneRewardClicked;
    }

    protected override void Enabled()
    {
        ClaimPendingOverlay.OnChanged += RefreshAllUI;
        Quests.OnQuestProgressChanged += ShowProgress;
        Quests.OnQuestClaimed += Fold;
        Quests.OnMilestoneProgressChanged += ShowClaims;
        Quests.OnServerStateRefreshed += InitializeSlots;
    }

    protected override void Disabled()
    {
        ClaimPendingOverlay.OnChanged -= RefreshAllUI;
        Quests.OnQuestProgressChanged -= ShowProgress;
        Quests.OnQuestClaimed -= Fold;
        Quests.OnMilestoneProgressChanged -= ShowClaims;
        Quests.OnServerStateRefreshed -= InitializeSlots;
    }

    protected override void Update()
    {
        Way.Move(Clock.RealTime);
        // At midnight, yesterday's quests can't be claimed any more.
        if (_isOfToday && !Quests.IsInitialized)
            Open();
        Dot.Look();
        if (_folding.Count == 0)
            return;
        slotContainer.Refresh();
        foreach ((string quest, double since) in _folding)
            if (Clock.IsRealOver(since + FoldSeconds))
                _folding.Remove(quest);
        if (_folding.Count == 0)
            RefreshAllUI();
    }

    /// <summary>Quests that can be claimed come first, and claimed ones last.</summary>
    static int PlaceOf(DailyQuestData quest) =>
        DailyQuestSlot.StatusOf(quest, Quests) switch
        {
            DailyQuestSlot.StatusType.Claimable => 0,
            DailyQuestSlot.StatusType.InProgress => 1,
            _ => 2,
        };

    void InitializeSlots()
    {
        _slots.Clear();
        _isOfToday = Quests.IsInitialized;
        _slots.AddRange(Quests.SelectedQuests.Select(Quests.Config.GetQuestById).OfType<DailyQuestData>());
        // The quests may arrive by themselves while the screen still says that there is no connection.
        faces.Show(_slots.Count == 0 ? ListFace.Empty : ListFace.None);
        slotContainer.Object.IsOn = _slots.Count > 0;
        RefreshAllUI();
    }

    void RefreshAllUI()
    {
        RefreshMilestone();
        ShowWaiting();
        ShowRows();
    }

    void ShowProgress(string questId, int progress, int target) => RefreshAllUI();

    void ShowClaims(int claimedCount) => RefreshAllUI();

    void ShowRows()
    {
        // A shrinking row keeps its place until it is small.
        if (_folding.Count == 0)
            _slots.Sort(
                static (one, other) =>
                    PlaceOf(one).CompareTo(PlaceOf(other)) is not 0 and var order
                        ? order
                        : string.CompareOrdinal(one.questId, other.questId)
            );
        slotContainer.Show(_slots, (DailyQuestSlot slot, DailyQuestData quest) =>
            slot.Setup(quest, Quests, taken => OnQuestClaimRequested(taken).Watch("taking a reward"))
        );
    }

    void ShowWaiting()
    {
        int waiting = Quests.GetClaimableQuests().Count + (Quests.CanClaimMilestone() ? Chest : 0);
        claimAllButton.isPressable = waiting > 0;
        Dot.Waiting = waiting;
    }

    /// <summary>Lets the row of a claimed quest shrink. <see cref="ShowClaims"/> follows at once.</summary>
    void Fold(string questId) => _folding[questId] = Clock.RealTime;

    void RefreshMilestone()
    {
        int count = Math.Min(Quests.ClaimedSelectedQuestCount, stops.Length - 1);
        progressCountText.Value = $"{count}/{DailyQuestConfig.MilestoneClaims}";
        milestoneRewardText.Value = Quests.Config.milestoneRewards is [var reward, ..]
            ? AnimatedCurrencyDisplay.FormatNumber(reward.amount)
            : "";
        milestoneRewardButton.isPressable = milestoneRewardPin.Object.IsOn = Quests.CanClaimMilestone();
        balloon.Object.IsOn = !Quests.MilestoneClaimed;
        chest.picture = Quests.MilestoneClaimed ? open : shut;
        // Looked for here, since the list is filled before this is created.
        if (_stones.Count == 0)
            stones.Object.GetAllInChildren(_stones, alsoInactive: true);
        for (int i = 0; i < _stones.Count; i++)
            _stones[i].picture = i < count ? litStone : stone;
        Way.GoTo(count, Clock.RealTime);
    }

    float HeightOf(DailyQuestData quest)
    {
        float height = DailyQuestSlot.StatusOf(quest, Quests) switch
        {
            DailyQuestSlot.StatusType.Claimable => slotContainer.RowSize.Y,
            DailyQuestSlot.StatusType.InProgress => runningHeight,
            _ => doneHeight,
        };
        if (!_folding.TryGetValue(quest.questId, out double since))
            return height;
        float left = 1 - (float)Math.Min((Clock.RealTime - since) / FoldSeconds, 1);
        return doneHeight + (slotContainer.RowSize.Y - doneHeight) * left * left;
    }

    static void ReportView()
    {
        if (!Quests.IsInitialized)
            return;
        RetentionTelemetry.ReportContent(
            RtContent.DailyQuest,
            RtContentPhase.Opened,
            Quests.CurrentDailyId,
            dedup: RtDedup.Visit
        );
        RetentionTelemetry.ReportReward(
            RtRewardSource.DailyQuest,
            Quests.CurrentDailyId,
            RtRewardPhase.Viewed,
            Quests.CountClaimable(),
            resourceId: null,
            amount: null,
            nextResetAtMs: null,
            RtAuthority.ClientObserved,
            RtDedup.Session
        );
    }
}
