using static DailyQuestService;

/// <summary>
/// The quests of one day, with the player's progress and claims. The server's answers never take any of that back
/// within the day, since the server may not know yet what was done here.
/// </summary>
sealed class QuestDay
{
    /// <summary>
    /// Quests that the server has paid. They stay claimed even if the answer to an older question offers them again.
    /// </summary>
    readonly HashSet<string> _paid = [];
    bool _isMilestonePaid;

    /// <summary>The server's id of the day. Empty until the server has told it.</summary>
    public string Id { get; private set; } = "";

    public List<string> Selected { get; } = [];
    public Dictionary<string, int> Progress { get; } = [];
    public HashSet<string> Claimed { get; } = [];
    public bool IsMilestoneClaimed { get; private set; }
    public int ClaimCount => Selected.Count(Claimed.Contains);

    public void Begin(string id)
    {
        Clear();
        Id = id;
    }

    public void Clear()
    {
        Selected.Clear();
        Progress.Clear();
        Claimed.Clear();
        _paid.Clear();
        IsMilestoneClaimed = false;
        _isMilestonePaid = false;
    }

    public void Take(DailyQuestStatus status)
    {
        DailyQuestStatus? kept = TryBuildDailyQuestStatusFromLocalServerCache();
        Selected.Clear();
        Selected.AddRange(status.selectedQuests);
        foreach ((string quest, int progress) in status.questProgress)
            Raise(quest, progress);
        foreach (string quest in Selected)
            Raise(quest, kept?.questProgress.GetValueOrDefault(quest) ?? 0);
        Claimed.Clear();
        Claimed.UnionWith(status.claimedQuests);
        Claimed.UnionWith(_paid);
        IsMilestoneClaimed = status.milestoneClaimed || _isMilestonePaid;
        WaitingQuestClaims.PutOn(this);
    }

    /// <param name="more">Quests that would be claimed with it.</param>
    public bool CanOpenChest(int more = 0) =>
        !IsMilestoneClaimed && ClaimCount + more >= DailyQuestConfig.MilestoneClaims;

    /// <summary>
    /// The player has claimed the reward. Without a claim that waits in the queue, the next answer of the server takes
    /// this back. Returns false if the quest was claimed before.
    /// </summary>
    public bool Promise(string quest) => Claimed.Add(quest);

    /// <inheritdoc cref="Promise"/>
    public void PromiseMilestone() => IsMilestoneClaimed = true;

    /// <summary>The server has paid the reward. Returns false if the quest was claimed before.</summary>
    public bool Pay(string quest)
    {
        _paid.Add(quest);
        return Claimed.Add(quest);
    }

    /// <inheritdoc cref="Pay"/>
    public void PayMilestone() => IsMilestoneClaimed = _isMilestonePaid = true;

    void Raise(string quest, int progress) => Progress[quest] = Math.Max(progress, Progress.GetValueOrDefault(quest));
}
