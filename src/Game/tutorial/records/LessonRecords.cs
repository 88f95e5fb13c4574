using OutGame.Backend;

/// <summary>
/// Notes which lessons the account has had: in the save at once, and at the server by <see cref="UntoldLessons"/>.
/// </summary>
public sealed class LessonRecords(GameManager game)
{
    public UntoldLessons Untold { get; } = new(game);

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public void Finish(TaughtLesson lesson)
    {
        if (lesson.Flag(Save.Server))
            return;
        if (!lesson.CountsOnceTold)
            Note(lesson);
        Untold.Tell(lesson);
    }

    /// <summary>Counts all lessons as taught, for accounts that are older than the lessons.</summary>
    public void FinishAll()
    {
        foreach (TaughtLesson lesson in TaughtLesson.All)
            lesson.Flag(Save.Server) = true;
        Untold.Tell([.. TaughtLesson.All]);
    }

    /// <summary>Adds what the account has learnt on other devices.</summary>
    public void Take(SaveSnapshotTutorialFlags learnt)
    {
        foreach (TaughtLesson lesson in TaughtLesson.All)
            lesson.Flag(Save.Server) |= lesson.IsKnown(learnt);
    }

    /// <summary>Tells the server of finished lessons that it doesn't know.</summary>
    /// <param name="known">The lessons that the server knows of; null for none.</param>
    public void TellMissing(SaveSnapshotTutorialFlags? known) =>
        Untold.Tell([
            .. TaughtLesson.All.Where(lesson => lesson.Flag(Save.Server) && (known is null || !lesson.IsKnown(known))),
        ]);

    /// <summary>
    /// Hazel's first lesson takes back in the save that he has fallen, but not at the server. So that counts as known
    /// as long as he has had this lesson, or the server would always seem to know more.
    /// </summary>
    public static int CountLearnt(ServerAuthorityData known) =>
        TaughtLesson.All.Count(lesson =>
            lesson.Flag(known) || lesson == TaughtLesson.Defeat && TaughtLesson.Fallen.Flag(known)
        );

    internal static void Note(TaughtLesson lesson)
    {
        lesson.Flag(Save.Server) = true;
        Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }
}
