using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Which presses are meant for a popup. It may open while the player still presses for something else. Each kind of
/// press has more to pass than the one before it:
/// <list type="number">
/// <item>Any press: the popup is locked until it hears the player. <see cref="Hearing"/> says when that is.</item>
/// <item>A confirming key presses the main button without aiming at it. So it waits until the player can have read what
/// that does, for <see cref="SecondsUntilRead"/>.</item>
/// <item>A press on a button that costs something: see <see cref="Spends"/>, which stands in the button's file.</item>
/// </list>
/// A popup that comes by itself into a fight could also break off a step, or hide a blow. Only whoever opens it knows
/// whether it can wait: see <see cref="Lull"/>.
/// </summary>
public partial class PopupUI
{
    /// <summary>The longest time between the two clicks of a double click.</summary>
    const float SecondClickSeconds = 0.5f;

    const float NodSeconds = 0.15f,
        NodScale = 0.035f;

    /// <summary>
    /// For a popup that opens under a tapping finger, although the player has called it: it stays locked for longer.
    /// </summary>
    public bool lockInteractionOnOpen;

    /// <summary>In seconds, from the moment when the popup begins to open.</summary>
    public float openInteractionLockDuration = 1;

    /// <summary>Whether the player has asked for the popup: by a button or by speaking to somebody.</summary>
    bool _wasCalled;

    public virtual PopupHearing Hearing => PopupHearing.Usual;

    /// <summary>For how long after the popup came a confirming key can't be meant for it.</summary>
    public virtual float SecondsUntilRead => ShownSince.UnseenSeconds;

    /// <summary>When the popup came, in real time.</summary>
    internal double CameAt { get; private set; }

    /// <summary>Whether the popup is so new that no confirming key can be meant for it.</summary>
    internal bool IsUnread => !Clock.IsRealOver(CameAt + SecondsUntilRead);

    /// <summary>Shows that the popup has noticed a press, although it ignores it.</summary>
    internal void Nod()
    {
        Game.Tweens.Kill(contentRoot);
        contentRoot.Swell(NodScale, NodSeconds).InRealTime(useUnscaledTime);
    }

    /// <summary>
    /// Unlocks the popup, which has stopped moving, once presses can be meant for it.
    /// </summary>
    IEnumerator Co_Unlock(double openedAt)
    {
        RestingHands hands = Game.Own<RestingHands>();
        double answered = Clock.RealTime;
        var shown = new ShownSince(
            unseenSeconds: lockInteractionOnOpen ? (float)(openedAt + openInteractionLockDuration - answered) : 0,
            leastRestSeconds: Hearing == PopupHearing.InFight ? ShownSince.FightRestSeconds : 0
        );
        while (!IsFree())
        {
            if (hands.PressedAt > answered)
            {
                answered = hands.PressedAt;
                Nod();
            }
            yield return null;
        }
        Stage = PopupStage.Open;
        // The click came while the popup was still locked, and counts now.
        if (!_wasCalled && shown.WasClicked && Game.Screens.IsPressed)
            Game.Screens.Down(InputEvent.Mouse, Game.Of<Input>().MousePlace);

        bool IsFree() =>
            shown.IsSeen
            && (_wasCalled || Hearing == PopupHearing.GuardsItself || shown.TakesPresses || shown.WasClicked);
    }

    /// <summary>
    /// Keeps the second click of a double click from a button behind the closed popup. If another popup lies there,
    /// only its buttons that spend something are kept from it: players may want to close several popups quickly.
    /// </summary>
    /// <param name="first">The press that has closed the popup; null when there was no press yet.</param>
    void KeepSecondClick((Vector2 Place, double At)? first)
    {
        if (
            first is { } touch
            && !Clock.IsRealOver(touch.At + SecondClickSeconds)
            && Game.Screens.Under(touch.Place)?.GetInParents<Button>() is { } behind
            && (UIManager.Instance.CurrentOpenPopup is null || behind.Object.Get<Spends>() is not null)
        )
            behind.DeafUntil = Math.Max(behind.DeafUntil, touch.At + SecondClickSeconds);
    }
}
