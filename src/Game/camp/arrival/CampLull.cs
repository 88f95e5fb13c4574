using Engine;

/// <summary>
/// Says when something may come by itself in the camp. Whether a popup is open isn't all: between two of them the
/// player may be in the midst of something, and would lose it.
/// </summary>
static class CampLull
{
    /// <summary>
    /// Whether something may open now: it would neither catch a press nor cover what the player reads.
    /// </summary>
    public static bool IsNow =>
        UIManager.Instance.CurrentOpenPopup is null && !TutorialManager.Instance.IsRunningSequence && IsPlayerFree;

    /// <summary>For whoever has rules of his own for popups and lessons.</summary>
    public static bool IsPlayerFree =>
        !Game.Current.Screens.IsPressed && GameManager.Instance.IsRoomSeen && !IsHeroEngaged && !IsPlayerReading;

    /// <summary>
    /// Whether the hero does something that the player has begun: a blessing rises from the statue for him, or he goes
    /// through the gate into a run that is paid.
    /// </summary>
    static bool IsHeroEngaged
    {
        get
        {
            GameManager game = GameManager.Instance;
            return game.RunEntry.IsPaid || game.IsStoppedBeside(game.Arrival.Hold, game.Interrupted);
        }
    }

    /// <summary>
    /// Whether the player reads something over the camp that is no popup, or is about to see what he was given. Neither
    /// would come a second time.
    /// </summary>
    static bool IsPlayerReading =>
        PopupCanvasManager.Instance is { newContent.IsActive: true } or { rewards.IsOnItsWay: true }
        || !NoticeSystemManager.Instance.IsEntryCheckDone
        || Game.Find<IDailyGifts>() is { IsOpen: true };
}
