using System.Collections;
using Engine;

/// <summary>
/// Sees to it that a popup in the middle of a fight costs the player nothing. One that comes by itself waits for a
/// lull. And when the last popup has gone, or a minimised window is back, time hardly moves at first: the player sees
/// the room again, and can step aside before anything lands.
/// </summary>
sealed class FightPause(UIManager popups)
{
    /// <summary>
    /// Whoever strikes on and on has no lull, and wants his cards all the same. Danger may take as long again.
    /// </summary>
    const float LongestWait = 3;

    /// <summary>
    /// The camera needs the first of these times to come back. In the second, time gets faster and faster.
    /// </summary>
    const float StillSeconds = 0.3f,
        RiseSeconds = 0.8f;

    /// <summary>
    /// How fast time begins: more slowly for a hero in danger. With a pace of 0, the game would ignore his presses.
    /// </summary>
    const float FirstPace = 0.15f,
        PaceInDanger = 0.02f;

    Routine? _return;

    static bool IsFighting =>
        GameManager.Instance is { CurrentRoomPhase: GameManager.RoomPhase.Active, CurrentRoom.IsAlive: true }
        && PlayerController.MayFight;

    /// <summary>
    /// Something is about to land on the hero. The red goes just before that: cards which came right then would close
    /// on a blow without any red.
    /// </summary>
    static bool IsHeroInDanger => GameManager.Instance.ActivePlayer is { IsEndangered: true };

    static bool IsPopupOpen => UIManager.Instance.CurrentOpenPopup is not null;

    static bool IsHeroActing => GameManager.Instance.ActivePlayer is { CurrentState: not CharacterState.Idle };

    /// <summary>
    /// Whether a popup would now swallow a press, break off a step or blow, or hide that something is about to land on
    /// the hero.
    /// </summary>
    static bool IsHeroBusy =>
        IsHeroActing
        || GameManager.Instance.ActivePlayer is { thisController: { IsPressed: true } or { IsOnErrand: true } }
        || IsHeroInDanger;

    /// <summary>
    /// Waits until a popup disturbs nobody, also until the player has closed the one that he has open. Takes no time
    /// when that is so already. Afterwards look whether the popup is still wanted: the hero may have fallen, or left
    /// the room.
    /// </summary>
    public static IEnumerator Co_AwaitLull()
    {
        Clock clock = Game.Current.Clock;
        double end = clock.RealTime + LongestWait;
        while (
            IsPopupOpen
            || IsHeroBusy && !clock.IsRealOver(end)
            || IsHeroInDanger && !clock.IsRealOver(end + LongestWait)
        )
        {
            // Behind it there is no fight. The lull is awaited anew.
            if (IsPopupOpen)
                end = clock.RealTime + LongestWait;
            yield return null;
        }
    }

    /// <summary>To be called when a popup has paused the game.</summary>
    public void Begin() => _return?.Stop();

    /// <summary>To be called when nothing hides the fight any more.</summary>
    public void End()
    {
        Begin();
        if (IsFighting)
            _return = popups.Run(Co_Return());
    }

    /// <summary>Lets time run again, at once when the hero does something.</summary>
    IEnumerator Co_Return()
    {
        Clock clock = popups.Clock;
        double risesFrom = clock.RealTime + StillSeconds;
        try
        {
            while (!clock.IsRealOver(risesFrom + RiseSeconds) && IsFighting && !IsHeroActing)
            {
                float risen = Math.Max(0, (float)(clock.RealTime - risesFrom) / RiseSeconds);
                clock.Slow(this, Math.Max(IsHeroInDanger ? PaceInDanger : FirstPace, risen * risen));
                yield return null;
            }
        }
        finally
        {
            clock.Release(this);
        }
    }
}
