/// <summary>
/// A moment on the floors that teach at which a lesson begins by itself. One field says which. Whoever notices that it
/// has come calls <see cref="TutorialManager.TryBegin"/>.
/// </summary>
public sealed record LessonMoment : IChecked
{
    /// <summary>The hero comes to that floor, or its fight is won.</summary>
    public RoomType? withRoom,
        afterRoom;

    public LessonSignal? onSignal;

    /// <summary>
    /// The altars give blessings, numbered from 1. The lesson begins before the player sees the board with that one,
    /// over the open board, or once it was laid.
    /// </summary>
    public int? withBlessing,
        overBoard,
        afterBlessing;

    public void Check(ContentCheck check)
    {
        object?[] all = [withRoom, afterRoom, onSignal, withBlessing, overBoard, afterBlessing];
        if (all.Count(static one => one is not null) != 1)
            check.Mistake("a lesson begins at one moment: expected a single field");
        if (afterRoom == FirstCards.Room)
            check.Mistake($"afterRoom: the first cards follow {FirstCards.Room}, and would cut it short", "afterRoom");
        else if (afterRoom is { } room && !check.All<RoomDatabase>().Any(rooms => rooms.Plans<Enemy>(room)))
            check.Mistake($"afterRoom: {room} has no foes, so there is no fight to win", "afterRoom");
        if (overBoard == TaughtBlessings.First)
            check.Mistake("overBoard: over the first board a hand shows what to do, and nothing else", "overBoard");
    }
}
