using Engine;

/// <summary>Nobody new knows what poison does to him but hurt.</summary>
static class FirstSuffering
{
    const float ReadingSeconds = 4;

    /// <summary>Once to each account. While something else is read, it waits for the next time.</summary>
    public static void Tell(ConditionData condition)
    {
        string about = $"{condition.tagDisplayName?.Name}.about";
        if (
            !TutorialManager.IsTutorialStage
            && FindUses.IsNothingRead
            && Game.Of<Texts>().Find(about) is not null
            && SaveLoadDataManager.Instance.Local.shownIntroductions.TryAdd(about, 1)
        )
            PopupCanvasManager.Instance.ShowSystemMessage(about, ReadingSeconds);
    }
}
