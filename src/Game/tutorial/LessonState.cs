/// <summary>
/// What the player has been taught, and which lessons wait for him in the lobby of the camp. It lasts until the game
/// ends: <see cref="LessonRecords"/> keeps what the next one has to know.
/// </summary>
public sealed class LessonState
{
    readonly HashSet<TutorialStepType> _done = [],
        _expected = [];

    /// <summary>
    /// The hero has stepped aside since the lessons began. The save of somebody who has them again says that the lesson
    /// on it is done, but that was another time.
    /// </summary>
    public bool HasDodged { get; set; }

    public int Count => _done.Count;
    public TutorialStepType Last => _done.Count == 0 ? TutorialStepType.None : _done.Max();

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public bool IsDone(TutorialStepType step) => _done.Contains(step);

    public void Finish(TutorialStepType step) => _done.Add(step);

    public bool IsExpected(TutorialStepType step) => _expected.Contains(step);

    public void Expect(TutorialStepType step, bool isExpected)
    {
        if (isExpected)
            _expected.Add(step);
        else
            _expected.Remove(step);
    }

    public void Forget()
    {
        _done.Clear();
        _expected.Clear();
        HasDodged = false;
    }

    /// <summary>
    /// Takes over from the save what was taught. Some lessons come again if the save no longer counts them as taught.
    /// </summary>
    public void Read(IEnumerable<TutorialStepData> lessons)
    {
        if (!Save.IsInitialized)
            return;
        foreach (TutorialStepData lesson in lessons)
            if (lesson.IsSaved is { } isTaught)
                _ = isTaught ? _done.Add(lesson.stepType) : _done.Remove(lesson.stepType);
        // The save keeps nothing of these two, but whoever has come so far has had them.
        if (Save.Server.tutorialDone)
            _done.Add(TutorialStepType.EnemyEncounter);
        if (Save.IsKarmaTutorialDone && !FirstCards.IsPriceAhead)
            _done.Add(TutorialStepType.AfterKarma);
    }
}
