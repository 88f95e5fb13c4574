using System.Numerics;
using Engine;

/// <summary>
/// Where the frame of <see cref="KeyCursor"/> lies, and where it returns to. One of three things is true: keys have led
/// it to an element (<see cref="At"/>), or it lies around the button that the screen offers (<see cref="Offered"/>), or
/// it isn't seen. An element that a newer screen hides is remembered, and gets the frame back.
/// </summary>
sealed class FramePlace(Box frame, KeySteps steps)
{
    const float
        // Mostly long enough for a button that can't be pressed until what it does is done.
        LockedSeconds = 0.45f,
        Margin = 14;

    /// <summary>Elements that had the frame before something newer came in front of them, the newest last.</summary>
    readonly List<Touchable> _left = [];

    /// <summary>When <see cref="Led"/> was last free to be pressed.</summary>
    double _wasFreeAt;

    /// <summary>The element to which keys have led the frame. It may be hidden by now, and the frame with it.</summary>
    public Touchable? Led { get; private set; }

    /// <summary>The same, but null while the frame isn't seen there.</summary>
    public Touchable? At => frame.Object.IsOn && Offered is null ? Led : null;

    /// <summary>The button around which the frame lies as long as keys have led it nowhere.</summary>
    public Button? Offered { get; private set; }

    /// <summary>Since when that is so, in real time.</summary>
    public double OfferedAt { get; private set; }

    /// <summary>Whether keys have led the frame to a button of the camp, where no screen is open.</summary>
    public bool IsAroundCamp { get; private set; }

    /// <summary>Where the frame lies or lay last. The next element is searched from there.</summary>
    public Area Area { get; private set; }

    static double Now => Game.Current.Clock.RealTime;

    /// <summary>Lays the frame around an element, and scrolls to it.</summary>
    public void Lead(Touchable next, bool isAroundCamp = false)
    {
        // A newer screen hides the old element.
        if (Led is { IsActive: true } && At is null)
            _left.Add(Led);
        Led = next;
        Offered = null;
        IsAroundCamp = isAroundCamp;
        steps.Forget();
        foreach (ScrollView list in ElementsInReach.ListsAround(next))
            list.Show(next.Object.Need<Box>());
        frame.Object.IsOn = true;
        Lay(next);
    }

    /// <summary>The frame returns to where it lies now once the next element is gone.</summary>
    public void Remember()
    {
        if ((At ?? Offered) is { } before)
            _left.Add(before);
    }

    /// <summary>To be called when the list has moved below the frame.</summary>
    public void Scroll(Vector2 by) => Area = new(Area.Least + by, Area.Size);

    public void Forget()
    {
        Led = null;
        Offered = null;
        IsAroundCamp = false;
        _left.Clear();
        frame.Object.IsOn = false;
    }

    /// <summary>Leads the frame back when its element has gone together with its screen.</summary>
    public void Return()
    {
        while (Led is { IsActive: false } && _left.Count > 0 && (!IsOnOpenScreen(Led) || IsOnOpenScreen(_left[^1])))
        {
            Led = _left[^1];
            _left.RemoveAt(_left.Count - 1);
        }
        // Where the same question is asked again, nobody has aimed at what he pressed the last time.
        if (Led is { IsActive: false } && Led.Object.GetInParents<PopupUI>(alsoInactive: true) is { IsOpen: false })
            Forget();
    }

    /// <summary>Lays the frame where it belongs after this step: its element may have moved or gone.</summary>
    public void Follow(bool isCarrying, ButtonsForKeys buttons)
    {
        bool isLed = StaysLed(isCarrying);
        Button? offered = isLed || isCarrying ? null : buttons.Offer();
        if (offered != Offered)
            (Offered, OfferedAt) = (offered, Now);
        Touchable? framed =
            isLed ? Led
            : offered is not null && !ElementsInReach.FillsWindow(offered) ? offered
            : null;
        frame.Object.IsOn = framed is not null;
        if (framed is not null)
            Lay(framed);
    }

    /// <summary>
    /// Keeps the frame where keys have led it, also while that is being bought or claimed, and on a button that has
    /// turned grey: one press more does nothing there. Once the element has gone or stays locked, its nearest neighbour
    /// gets the frame. It would fall onto the way out otherwise, and the next press would leave.
    /// </summary>
    /// <returns>False when keys have led it nowhere, or when something newer gets the frame.</returns>
    bool StaysLed(bool isCarrying)
    {
        bool isInReach = ElementsInReach.PlaceOn(Led) is not null;
        if (isInReach || isCarrying || Led is not { CanBePressed: false } lost || !IsOnOpenScreen(lost))
        {
            _wasFreeAt = Now;
            return isInReach;
        }
        if (ButtonsForKeys.WayOut is null)
            return false;
        bool isGrey = lost.Object.GetInChildren<ButtonFace>() is { disabled: not null };
        if (lost.IsActive && (lost.isPressable || isGrey || !lost.Clock.IsRealOver(_wasFreeAt + LockedSeconds)))
            return true;
        if (steps.Nearest(ElementsInReach.AreaOf(lost)) is not { } nearest)
            return false;
        Lead(nearest);
        return true;
    }

    static bool IsOnOpenScreen(Touchable element) =>
        UIManager.Instance.CurrentOpenPopup is { } screen && element.Object.IsIn(screen.Object);

    void Lay(Touchable element)
    {
        Area = ElementsInReach.AreaOf(element);
        Area around = ElementsInReach.SeenAreaOf(element);
        // Cut at the window, so that all four sides are seen even around an element that reaches out of it.
        Area seen = new Area(around.Least - new Vector2(Margin), around.Size + new Vector2(2 * Margin)).Cut(
            Game.Current.Screens.Window
        );
        frame.size = seen.Size;
        frame.Shift = seen.Middle - CanvasFit.Middle;
    }
}
