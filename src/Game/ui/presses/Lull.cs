using System.Collections;
using Engine;

/// <summary>
/// The moment for whatever comes by itself, in the camp as in a fight: it breaks off nothing that the player does, and
/// covers nothing that he reads. Whoever opens something unasked waits here and looks at nothing else. So whatever a
/// player can newly be in the midst of has to be named here, and nowhere else.
/// </summary>
public static class Lull
{
    /// <summary>
    /// Whoever walks or strikes on and on has no lull, and wants his cards all the same. Danger may take as long again.
    /// </summary>
    const float LongestWait = 3;

    /// <summary>For whoever has rules of his own for popups and lessons.</summary>
    public static bool IsPlayerFree => !IsPlayerEngaged && !Game.Current.Screens.IsPressed;

    /// <summary>
    /// Something is about to land on the hero. The red goes just before that: cards which came right then would close
    /// on a blow without any red.
    /// </summary>
    internal static bool IsHeroInDanger => Play.ActivePlayer is { IsEndangered: true };

    internal static bool IsHeroActing => Play.ActivePlayer is { CurrentState: not CharacterState.Idle };

    /// <summary>
    /// Whether a popup would now swallow a press, break off a step or blow, or hide that something is about to land on
    /// the hero.
    /// </summary>
    static bool IsHeroBusy =>
        IsHeroActing
        || Game.Current.Screens.IsPressed
        || Play.ActivePlayer is { thisController: { IsPressed: true } or { IsOnErrand: true } }
        || IsHeroInDanger;

    /// <summary>
    /// Whether there is something before the player that has an end, and no fight behind it. In the camp that is also
    /// a finger that stays down: nothing there is worth taking its press.
    /// </summary>
    static bool IsPlayerBusy =>
        IsPopupOpen
        || IsInCamp && (TutorialManager.Instance.IsRunningSequence || Game.Current.Screens.IsPressed)
        || IsPlayerEngaged;

    static bool IsPlayerEngaged =>
        !Play.IsRoomSeen
        || Play.Practice.IsUnderWay
        || MoonFestivalPlayController.IsRunning
        || PopupCanvasManager.InstanceOrNone is { rewards.IsOnItsWay: true }
        || IsInCamp && (IsHeroEngaged || IsPlayerReading);

    /// <summary>
    /// Whether the hero does something that the player has begun: a blessing rises from the statue for him, or he goes
    /// through the gate into a run that is paid.
    /// </summary>
    static bool IsHeroEngaged => Play.RunEntry.IsPaid || Play.IsStoppedBeside(Play.Arrival.Hold, Play.Interrupted);

    /// <summary>
    /// Whether the player reads something over the camp that is no popup. It comes only once. News lie below all
    /// popups, so whoever has opened one over them, such as the shop, reads that.
    /// </summary>
    static bool IsPlayerReading =>
        !IsPopupOpen
            && (
                PopupCanvasManager.InstanceOrNone is { newContent.IsActive: true }
                || !NoticeSystemManager.Instance.IsEntryCheckDone
            )
        || Game.Find<IDailyGifts>() is { IsOpen: true };

    static bool IsPopupOpen => UIManager.Instance.CurrentOpenPopup is not null;
    static bool IsInCamp => Play.CurrentState == GameManager.GameState.Camp;
    static GameManager Play => GameManager.Instance;

    /// <summary>
    /// Waits until a popup disturbs nobody, also until the player has closed the one that he has open. Takes no time
    /// when that is so already. Afterwards look whether the popup is still wanted: the hero may have fallen, or left
    /// the room.
    /// </summary>
    public static IEnumerator Co_Await() => Co_Await(static () => IsPlayerBusy);

    /// <summary>For a list of rewards, for which everything else waits already.</summary>
    internal static IEnumerator Co_AwaitSight() => Co_Await(static () => IsPopupOpen || !Play.IsRoomSeen);

    static IEnumerator Co_Await(Func<bool> isBusy)
    {
        Clock clock = Game.Current.Clock;
        double end = clock.RealTime + LongestWait;
        while (isBusy() || IsHeroBusy && !clock.IsRealOver(IsHeroInDanger ? end + LongestWait : end))
        {
            // After that the lull is awaited anew.
            if (isBusy())
                end = clock.RealTime + LongestWait;
            yield return null;
        }
    }
}
