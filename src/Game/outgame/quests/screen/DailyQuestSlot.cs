using Engine;

/// <summary>
/// One quest of the day: paper when it can be claimed, dark while it runs, a line with a tick when it is done.
/// </summary>
public sealed class DailyQuestSlot : Component
{
    const float DoneRow = 0.45f,
        DoneSign = 0.5f;

    public required Text titleText,
        doneText,
        descriptionText,
        progressText,
        crystalRewardText,
        passExpRewardText;
    public required Image paper,
        icon,
        progressBar;

    /// <summary>The pictures of the first and the second reward, and what a tap on them explains.</summary>
    public required Image gem,
        point;
    public required ItemTap aboutGem,
        aboutPoint;
    public required Box glow,
        rewards,
        progressBadge,
        completeColor,
        words;
    public required Button row,
        claimButton;
    public required Picture ready,
        running;

    /// <summary>The colour of words on paper.</summary>
    public required Color ink;

    Action<string> _taken = null!; // Setup comes before anybody sees a row.
    DailyQuestType _type;

    /// <summary>Empty until the row shows a quest.</summary>
    public string QuestId { get; private set; } = "";

    public StatusType Status { get; private set; }

    public static StatusType StatusOf(DailyQuestData quest, DailyQuestManager quests) =>
        quests.ClaimedQuests.Contains(quest.questId) ? StatusType.Completed
        : quests.IsQuestCompleted(quest.questId) ? StatusType.Claimable
        : StatusType.InProgress;

    public void Setup(DailyQuestData quest, DailyQuestManager quests, Action<string> taken)
    {
        QuestId = quest.questId;
        _type = quest.questType;
        _taken = taken;
        icon.picture = quest.icon;
        titleText.Show(quest.titleKey.Name);
        doneText.Show(quest.titleKey.Name);
        descriptionText.Show(quest.descriptionKey.Name, quest.targetValue);
        ShowReward(quest.rewards.ElementAtOrDefault(0), gem, crystalRewardText, aboutGem);
        ShowReward(quest.rewards.ElementAtOrDefault(1), point, passExpRewardText, aboutPoint);
        int progress = quests.GetQuestProgress(QuestId);
        progressText.Value = string.Create(Texts.Writing, $"{progress:N0}/{quest.targetValue:N0}");
        progressBar.filled = (float)progress / quest.targetValue;
        SetStatus(StatusOf(quest, quests));
    }

    protected override void Created()
    {
        claimButton.Authored += () => _taken(QuestId);
        row.Authored += () =>
        {
            if (Status == StatusType.InProgress)
                QuestWays.Lead(_type);
        };
    }

    /// <summary>Quests usually give star gems and points for the pass, but they may give anything.</summary>
    static void ShowReward(DailyQuestRule.RewardEntry? reward, Image sign, Text amount, ItemTap about)
    {
        sign.Object.IsOn = amount.Object.IsOn = about.Object.IsOn = reward is not null;
        if (reward is null)
            return;
        about.item = DataManager.Instance.ItemDB.GetItemByID((int)reward.itemType)!; // Every id has an item.
        about.isOwned = reward.itemType != ItemIDType.PassExp;
        sign.picture = about.item.itemIcon;
        amount.Value = $"{reward.amount}";
    }

    void SetStatus(StatusType status)
    {
        Status = status;
        bool isReady = status == StatusType.Claimable,
            isDone = status == StatusType.Completed;
        paper.picture = isReady ? ready : running;
        paper.tint = Color.White.WithAlpha(isDone ? DoneRow : 1);
        icon.tint = Color.White.WithAlpha(isDone ? DoneSign : 1);
        glow.Object.IsOn = isReady;
        claimButton.Object.IsOn = isReady;
        progressBadge.Object.IsOn = status == StatusType.InProgress;
        // Keys pass over a row that leads nowhere, to the button on it.
        row.keysPass = status != StatusType.InProgress;
        completeColor.Object.IsOn = isDone;
        doneText.Object.IsOn = isDone;
        rewards.Object.IsOn = !isDone;
        words.Object.IsOn = !isDone;
        titleText.color =
            descriptionText.color =
            crystalRewardText.color =
            passExpRewardText.color =
                isReady ? ink : null;
    }

    public enum StatusType
    {
        InProgress = 0,
        Claimable = 1,
        Completed = 2,
    }
}
