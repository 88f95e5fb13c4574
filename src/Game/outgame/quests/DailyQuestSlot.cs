/*
 * Shows one daily quest as a row and passes on the player's presses. Created wires the two buttons
 * once, and their handlers read the fields that Setup stores, so Setup can be called again for
 * another quest. Setup fills in the texts and the bar, works out the status from the claimed
 * quests and the progress, and lets SetStatus turn it into pictures, tints and visible parts.
 * Claiming is left to the callback given to Setup.
 */
using Engine;

/// <summary>
/// One quest of the day: paper when it can be claimed, dark while it runs, a line with a tick when it is done.
/// </summary>
public sealed class DailyQuestSlot : Component
{
    /// <summary>
    /// The opacity of a finished quest's paper and of its icon.
    /// </summary>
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
    public required Box glow,
        rewards,
        progressBadge,
        completeColor,
        words;
    public required Button row,
        claimButton;
    public required Picture ready,
        running;

    /// <summary>On paper.</summary>
    public Color ink = Color.Parse("#3a2348");

    /// <summary>
    /// Null until Setup has run, so a press before that does nothing.
    /// </summary>
    Action<string>? _taken;
    DailyQuestType _type;

    /// <summary>Empty before it shows one.</summary>
    public string QuestId { get; private set; } = "";

    public enum StatusType
    {
        InProgress = 0,
        Claimable = 1,
        Completed = 2,
    }

    public StatusType Status { get; private set; }

    public void Setup(DailyQuestData quest, DailyQuestManager quests, Action<string> taken)
    {
        (QuestId, _type, _taken, icon.picture) = (quest.questId, quest.questType, taken, quest.icon);
        // Both texts get the same name, so SetStatus only has to switch between them. A quest
        // without a title key shows its id.
        foreach (Text name in (ReadOnlySpan<Text>)[titleText, doneText])
            if (quest.titleKey is { } title)
                name.Show(title.Name);
            else
                name.Value = quest.questId;
        if (quest.descriptionKey is { } description)
            descriptionText.Show(description.Name, quest.targetValue);
        else
            descriptionText.Value = "";
        // Position decides which text a reward goes to: the first is the crystals, the second the
        // pass experience. A quest with one reward leaves the second text empty.
        crystalRewardText.Value = AmountOf(0);
        passExpRewardText.Value = AmountOf(1);
        int progress = quests.GetQuestProgress(QuestId);
        progressText.Value = string.Create(Texts.Writing, $"{progress:N0}/{quest.targetValue:N0}");
        // The cast keeps the fraction: 3 of 4 gives 0.75, while 6 of 4 is held at 1.
        progressBar.filled = Math.Min(1, (float)progress / quest.targetValue);
        // Claimed is checked first, since a claimed quest with 5 of 5 would otherwise show as
        // claimable again.
        SetStatus(
            quests.ClaimedQuests.Contains(QuestId) ? StatusType.Completed
            : progress >= quest.targetValue ? StatusType.Claimable
            : StatusType.InProgress
        );

        string AmountOf(int reward) => reward < quest.rewards.Count ? $"{quest.rewards[reward].amount}" : "";
    }

    protected override void Created()
    {
        claimButton.Authored += () => _taken?.Invoke(QuestId);
        row.Authored += () =>
        {
            if (Status == StatusType.InProgress)
                QuestWays.Lead(_type);
        };
    }

    /// <summary>
    /// Each of these properties is set whatever the status, so a reused slot keeps nothing of the
    /// quest it showed before.
    /// </summary>
    void SetStatus(StatusType status)
    {
        Status = status;
        bool isReady = status == StatusType.Claimable,
            isDone = status == StatusType.Completed;
        paper.picture = isReady ? ready : running;
        (paper.tint, icon.tint) = (
            Color.White.WithAlpha(isDone ? DoneRow : 1),
            Color.White.WithAlpha(isDone ? DoneSign : 1)
        );
        (glow.Object.IsOn, claimButton.Object.IsOn, progressBadge.Object.IsOn) = (
            isReady,
            isReady,
            status == StatusType.InProgress
        );
        // Nothing is to be done there but at the button on it.
        row.keysPass = status != StatusType.InProgress;
        (completeColor.Object.IsOn, doneText.Object.IsOn, rewards.Object.IsOn, words.Object.IsOn) = (
            isDone,
            isDone,
            !isDone,
            !isDone
        );
        // The ink goes with the ready picture only; the other states clear the colour.
        titleText.color =
            descriptionText.color =
            crystalRewardText.color =
            passExpRewardText.color =
                isReady ? ink : null;
    }
}
